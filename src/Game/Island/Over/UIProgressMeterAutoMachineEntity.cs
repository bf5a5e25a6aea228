/*
 * Shows a machine's product, its count and a progress bar, and asks the machine for one product on
 * a tap. The owner gets the entity through OnShow and can report changes with UpdateUIProgress,
 * which sets the count and swaps the icon. Between those reports, OnUpdate reads the bar's fill
 * from the machine itself. The icon is a separate UI entity that this one opens and has to close.
 */
namespace Vantry.Game;

public sealed class UIProgressMeterAutoMachineEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public AutoMachineEntity? AutoMachineItemEntity { get; set; }
    public Action<UIProgressMeterAutoMachineEntity>? OnShow { get; set; }
    public Action<UIProgressMeterAutoMachineEntity>? OnHide { get; set; }
}

/// <summary>Shows what a machine makes, how many products it has, and the progress of the next one. A tap takes one out.</summary>
public sealed class UIProgressMeterAutoMachineEntity : EntityUI
{
    private Bar m_ImgBar = null!;
    private Text m_TxtCount = null!;
    private UIProgressMeterAutoMachineEntityData? m_Data;
    /// <summary>
    /// The product whose icon is open, or 0 for none. m_UIEntityItemId has a meaning only while
    /// this is not 0.
    /// </summary>
    private int m_ShownId;
    private int m_UIEntityItemId;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Stack(
                    new Button("Btn")
                        .Sized(104, 124)
                        .AtAnchor(0.5f, 0)
                        .With(EntityUITemplates.Bubble().Stretched(), Ui.Bar(Theme.Go, 84, 20).Named("Bar").AtAnchor(0.5f, 0, 0, 16)),
                    Ui.Box(66, 66).Named("Icon").AtAnchor(0.5f, 0, 0, 48),
                    Ui.Text("", Role.Label).Named("Count").AtAnchor(0.5f, 0, 30, 52)
                )
                .Named("Part")
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_ImgBar = Find<Bar>("Part/Btn/Bar");
        m_TxtCount = Find<Text>("Part/Count");
        AddButton(Find<UINode>("Part/Btn"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_Data = (UIProgressMeterAutoMachineEntityData)userData!;
        UpdateUISize();
        m_Data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // The icon is closed first, then the owner is told, and only then is the data dropped, as
        // the callback is read from it.
        CloseIcon();
        m_Data?.OnHide?.Invoke(this);
        m_Data = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // While the machine is available and has its Ctrl, this replaces the fill set by
        // UpdateUIProgress at the next update. Otherwise the last fill stays.
        if (m_Data?.AutoMachineItemEntity is { Available: true, Ctrl: { } machine })
        {
            m_ImgBar.FillAmount = machine.GetSpawnCDAmount();
        }
    }

    protected override void UpdateUISize() => Rescale(1);

    /// <summary>
    /// Does nothing once OnHide has cleared the data, or if no machine was given.
    /// </summary>
    public override void OnClick() => m_Data?.AutoMachineItemEntity?.CreateRandomOne();

    public void UpdateUIProgress(int currentCount, int capacity, int spawnEntityId)
    {
        // The icon is opened again only for another product, so frequent calls with a new count
        // are cheap.
        if (m_ShownId != spawnEntityId)
        {
            // Needs the old m_ShownId to know that an icon is open, so it runs before the new id
            // is stored.
            CloseIcon();
            m_ShownId = spawnEntityId;
            var param = new UIEntityItemParam { configID = spawnEntityId, parent = Find<UINode>("Part/Icon") };
            m_UIEntityItemId = GameEntry.UIEntity.OpenUIEntity(spawnEntityId, param);
        }

        m_TxtCount.Value = currentCount.ToString(CultureInfo.InvariantCulture);
        // The cast avoids whole-number division: 3 of 4 gives 0.75 and not 0. A capacity of 0
        // counts as 1, so there is no division by zero.
        m_ImgBar.FillAmount = currentCount / (float)Math.Max(1, capacity);
    }

    private void CloseIcon()
    {
        if (m_ShownId != 0)
        {
            GameEntry.UIEntity.TryCloseUIEntity(m_UIEntityItemId);
            // Lets a second call do nothing, and makes the next UpdateUIProgress open the icon
            // again even for the same product.
            m_ShownId = 0;
        }
    }
}
