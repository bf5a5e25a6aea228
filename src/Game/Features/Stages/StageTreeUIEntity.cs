/*
 * Fills the panel that opens over a stage's tree at the first tap. Build lays out the named nodes,
 * and the other methods find them again by those paths, so a renamed node must be renamed in both
 * places. OnShow takes the tree from the entity data, fills the icons with its gains and hands
 * over to ShowNextHarvest for cost, time and progress. StageTreeItemEntity calls ShowNextHarvest
 * again when the server's data of the tree changes, so that method must work on a panel that is
 * already open.
 */
namespace Vantry.Game;

public sealed class StageTreeUIEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required StageTreeItemCtrl Tree { get; init; }
}

/// <summary>Shows what an elf would find at a tree, how long the work takes, and how many harvests are left.</summary>
public sealed class StageTreeUIEntity : EntityUI
{
    private const float c_Width = 210;
    private const float c_IconSize = 70;
    private const float c_Margin = 8;
    private const float c_ShowSeconds = 0.3f;
    /// <summary>
    /// Must match the icon nodes that Build makes, Icon0 and Icon1, since OnShow looks them up by
    /// number. Further gains of a tree are not shown.
    /// </summary>
    private const int c_MaxIcons = 2;

    /// <summary>
    /// Set in OnShow, but read by the mask's callback from OnInit, which is created before a tree
    /// is known. The callback reads the field at each test, so the hole follows the tree now shown;
    /// without an entity there is no hole.
    /// </summary>
    private StageTreeItemCtrl m_Tree = null!;

    internal static UINode Build()
    {
        var inside = Ui.Column(
            Ui.Row(Icon("Icon0"), Icon("Icon1")).Named("Icons").Sized(c_Width - 40, c_IconSize),
            Ui.Row(
                    Ui.Picture("MainUI/main_wpxx_bq_icon_3", 34),
                    Ui.Text("", Role.Label).Named("NeedPower"),
                    Ui.Spacer(),
                    Ui.Picture("EntityUI/wp_jdt_3", 34).Named("Clock"),
                    Ui.Text("", Role.Label).Named("Time")
                )
                .Named("Costs")
                .Sized(c_Width - 40, 38),
            new TwinkleProgress(c_Width - 40, 26).Named("Bar")
        );
        // The content is 70 + 38 + 26 high, and two gaps of 8 make 150. It has to fit into the
        // panel's 212 less the insets of 26 and 16, so a new row needs a higher panel.
        inside.Gap = 8;
        ((LinearBox)inside.Children[0]).MainAlign = Align.Center;
        return EntityUITemplates.DesignWidget(
            Ui.Stack(EntityUITemplates.Bubble().Named("Bubble").Stretched(), inside.Named("Inside").Stretched(20, 26, 20, 16))
                .Named("Collect")
                .Sized(c_Width, 212)
                .AtAnchor(0.5f, 0, 0, 20)
        );
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        // The upper part of the tree lies below the panel, and still takes the second tap.
        AddMask(
            Find<UINode>("Collect"),
            new RectCollider { IsHole = place => m_Tree.Entity is { } tree && Picking.IsPainted(tree.AnimComponent.AnimTarget, place) }
        );
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var tree = m_Tree = ((StageTreeUIEntityData)userData!).Tree;
        var gains = tree.ItemDef.HarvestCreateAll;
        // Goes through both icons even if there is only one gain, because the second must then be
        // switched off.
        for (int i = 0; i < c_MaxIcons; i++)
        {
            var icon = Find<UINode>($"Collect/Inside/Icons/Icon{i}");
            icon.ActiveSelf = i < gains.Count;
            if (icon.ActiveSelf)
            {
                WhileShown.OpenUIEntity(gains[i].ID, icon.Find<UINode>("Picture")!);
                icon.Find<Text>("Count")!.Value = $"x{gains[i].Num}";
            }
        }

        ShowNextHarvest(tree);
        UpdateUISize();
        var panel = Find<UINode>("Collect");
        panel.LocalScale = Vector3.Zero;
        WhileShown.Own(panel.ScaleTo(1, c_ShowSeconds).SetEase(Eases.OutBack));
    }

    /// <summary>Shows what the next harvest costs, and how many are left. An elf may finish one while the panel is open.</summary>
    public void ShowNextHarvest(StageTreeItemCtrl tree)
    {
        var info = tree.Info;
        int harvests = tree.ItemDef.HarvestCost.Count;
        Find<Text>("Collect/Inside/Costs/NeedPower").Value = $"x{info.HarvestCost}";
        // Work without a duration hides the clock. The text node stays active, so it has to be
        // emptied, or it would keep the time of an earlier harvest.
        bool takesTime = info.HarvestTime > 0;
        Find<UINode>("Collect/Inside/Costs/Clock").ActiveSelf = takesTime;
        Find<Text>("Collect/Inside/Costs/Time").Value = takesTime ? TimeUtility.SecondToHHMMSS((int)info.HarvestTime) : "";
        var bar = Find<TwinkleProgress>("Collect/Inside/Bar");
        bar.InitTwinkleProgress(harvests);
        // HarvestCount is the number already done, and the definition has one cost for each
        // harvest. With 5 costs and a count of 2, the bar gets 5 steps and shows 3.
        bar.UpdateTwinkleProgress(harvests - (int)info.HarvestCount);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        Find<TwinkleProgress>("Collect/Inside/Bar").OnHide();
        base.OnHide(isShutdown, userData);
    }

    // The panel stays completely visible, even over a tree at the edge of the screen.
    protected override void UpdateUISize()
    {
        Rescale(0.7f);
        var panel = Find<UINode>("Collect");
        var view = Camera.Main.View;
        float left = panel.Parent!.ToLocal(new Vector2(view.Left, 0)).X;
        float right = panel.Parent.ToLocal(new Vector2(view.Right, 0)).X;
        // The farthest that the panel's middle may lie from the middle of the view. For a view
        // from -100 to 500 it is (600 - 210) / 2 - 8 = 187, so X is kept within 13 and 387; at 13
        // the left edge is at -92, one margin inside. In a view that is too narrow, 0 centres the
        // panel and keeps the lower limit of Clamp from exceeding the upper one, which would
        // throw.
        float most = Math.Max(0, (right - left - c_Width) / 2 - c_Margin);
        float middle = (left + right) / 2;
        panel.AnchoredPosition = panel.AnchoredPosition with { X = Math.Clamp(0, middle - most, middle + most) };
    }

    // The picture is added after the count, but must be drawn below it.
    private static UINode Icon(string name) =>
        Ui.Box(
                c_IconSize,
                c_IconSize,
                Ui.Box().Named("Picture").Stretched(),
                Ui.Text("", Role.Label, 1).Named("Count").Stretched(0, 0, 0, c_IconSize - 30)
            )
            .Named(name);
}
