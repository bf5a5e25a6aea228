namespace Vantry.Game;

/// <summary>The head of a player, in the default frame.</summary>
public sealed class UIEntityItemHead(UINode picture) : UIEntityItem(picture)
{
    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        int frame = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultHeadFrameID;
        WhileOpen.OpenUIEntity(
            frame,
            new UIEntityItemParam
            {
                parent = (UINode)Parent!,
                ScaleFactor = EntityUIScale,
                OnClickEntityFunc = _ => ClickEntity(),
            }
        );
    }
}

/// <summary>A glass pot with its content.</summary>
public sealed class UIEntityItemGlassPot(UINode picture) : UIEntityItem(picture)
{
    private readonly UINode m_ContentParent = new("UIEntityAnchoring");

    protected internal override void OnInit(object? userData)
    {
        m_ContentParent.AnchorMin = new Vector2(0.25f, 0.2f);
        m_ContentParent.AnchorMax = new Vector2(0.75f, 0.7f);
        // Pale, as if it were behind the glass.
        m_ContentParent.Alpha = 0.8f;
        Add(m_ContentParent);
    }

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (Param is UIEntityItemGlassPotParam { ContentConfigId: not 0 } pot)
        {
            WhileOpen.OpenUIEntity(pot.ContentConfigId, m_ContentParent);
        }
    }
}

/// <summary>A dish, or the book of a recipe, which is a little smaller and lies on a page.</summary>
public sealed class UIEntityItemCookbook(UINode picture) : UIEntityItem(picture)
{
    private const float c_BookScale = 0.9f;

    protected internal override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(ConfigId) is { HomeItemType: HomeItemType.Cookbook })
        {
            WhileOpen.OpenUISubView(UISubViewId.CookbookUIEntityBG, this);
            LocalScale = new Vector3(c_BookScale, c_BookScale, 1);
        }
    }
}
