/*
 * Shows the picture of a configuration id inside a parent node, as told by a parameter object that
 * the opener fills. OnOpen takes the parameters, places and scales the node and starts the
 * figure's animation; OnClose puts grey and opacity back. The picture itself comes with the
 * constructor and stays through a close. The glass pot builds on this and opens a second entity
 * inside itself for its content.
 */
namespace Vantry.Game;

/// <summary>How the picture of a thing is shown. It fits into its parent.</summary>
public class UIEntityItemParam
{
    public int configID;
    public UINode? parent;
    public bool IsNotPlayAnim;
    public string AnimStateName = "";

    /// <summary>The caller's scale in place of the one of the row.</summary>
    public float? ScaleFactor;

    /// <summary>It grows out of nothing.</summary>
    public bool IsLerp;
    public Action<UIEntityItem>? OnOpen, OnClickEntityFunc;
    public int Num;
}

/// <summary>The glass pot with what stands in it.</summary>
public sealed class UIEntityItemGlassPotParam : UIEntityItemParam
{
    public int ContentConfigId;
}

/// <summary>The picture of one configuration id, sized to its parent.</summary>
public class UIEntityItem : UIEntityLogic
{
    private readonly UINode m_Picture;
    private float m_Alpha = 1;

    public UIEntityItem(UINode picture)
    {
        Name = "UIEntityItem";
        m_Picture = Add(picture);
        m_Picture.Stretch();
    }

    public int ConfigId { get; private set; }

    protected UIEntityItemParam Param { get; private set; } = new();

    /// <summary>The elf in it, if it is one.</summary>
    public Figure? Figure => (m_Picture as FigureView)?.Figure;

    public void ChangeAnima(string name) => Figure?.SetAnimation(name, true);

    public void StopAnima()
    {
        // Idle is set before time stops, so that the figure freezes in that pose and not in the
        // middle of another animation. The next OnOpen sets the time scale anew.
        if (Figure is { } figure)
        {
            figure.SetAnimation(ElfBody.Idle, true, 0);
            figure.TimeScale = 0;
        }
    }

    public void SetGray(float gray)
    {
        // An image is either grey or not, so any amount above 0 counts as grey; a figure takes the
        // amount itself.
        if (m_Picture is Image image)
        {
            image.IsGray = gray > 0;
        }
        if (Figure is { } figure)
        {
            figure.DeadGray = gray;
        }
    }

    public void SetAlpha(float alpha) => Alpha = m_Alpha = alpha;

    /// <summary>Does what the caller wants, or tells what the thing is.</summary>
    public void ClickEntity()
    {
        // The caller's function replaces the information form. Without one, the id CopyJarID does
        // nothing when clicked.
        if (Param.OnClickEntityFunc is { } onClick)
        {
            onClick(this);
        }
        else if (ConfigId != GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
        {
            int mode = ItemAccessManager.Instance.GetMode(ConfigId, 0, false);
            GameEntry.UI.OpenUIForm(UIFormId.ItemAccessForm, new ItemAccessFormParam(ConfigId, mode, RewardNum: Param.Num));
        }
    }

    protected internal override void OnOpen(object? userData)
    {
        Param = (UIEntityItemParam)userData!;
        ConfigId = Param.configID;
        PlaceIn(Param.parent!);
        float scale = Param.ScaleFactor ?? UIScaleOf(ConfigId);
        // Anchors keep the size right when the parent is laid out later.
        (AnchorMin, AnchorMax) = (new Vector2(0.5f - scale / 2), new Vector2(0.5f + scale / 2));
        // With no size of its own the node fills just its anchors: a scale of 0.8 puts them at 0.1
        // and 0.9, which is 80% of the parent.
        SizeDelta = AnchoredPosition = Vector2.Zero;
        if (Figure is { } figure)
        {
            figure.TimeScale = Param.IsNotPlayAnim ? 0 : 1;
            // A name that the figure doesn't have falls back to idle.
            figure.SetAnimation(figure.HasAnimation(Param.AnimStateName) ? Param.AnimStateName : ElfBody.Idle, true, 0);
        }
        if (Param.IsLerp)
        {
            // The anchors already carry the size, so the local scale is free to grow from 0 to 1.
            LocalScale = Vector3.Zero;
            WhileOpen.Own(this.ScaleTo(1, 0.4f).SetEase(Eases.OutBack));
        }
        Param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        SetGray(0);
        SetAlpha(1);
    }

    /// <summary>
    /// A type without a table here, or an id without a row, gives null and so a scale of 1.
    /// </summary>
    private static float UIScaleOf(int configId)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId => tables.DTItemCurrencyDef.GetOrDefault(configId)?.UIScale,
            ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.UIScale,
            ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.UIScale,
            _ => null
        } ?? 1;
    }
}

public sealed class UIEntityItemGlassPot(UINode picture) : UIEntityItem(picture)
{
    private readonly UINode m_ContentParent = new("UIEntityAnchoring");

    protected internal override void OnInit(object? userData)
    {
        // The content gets half the pot's width, centred, and half its height, from 0.2 to 0.7.
        m_ContentParent.AnchorMin = new Vector2(0.25f, 0.2f);
        m_ContentParent.AnchorMax = new Vector2(0.75f, 0.7f);
        // Pale, as through glass.
        m_ContentParent.Alpha = 0.8f;
        Add(m_ContentParent);
    }

    protected internal override void OnOpen(object? userData)
    {
        // Comes first, because it sets Param, which the test below reads.
        base.OnOpen(userData);
        // Plain parameters or a content id of 0 leave the pot empty.
        if (Param is UIEntityItemGlassPotParam { ContentConfigId: not 0 } pot)
        {
            WhileOpen.OpenUIEntity(pot.ContentConfigId, new UIEntityItemParam { configID = pot.ContentConfigId, parent = m_ContentParent });
        }
    }
}
