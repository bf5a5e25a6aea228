namespace Vantry.Game;

/// <summary>How a tile looks: painted or grey, light or dark in turn, with a bar for the dew that dead land still needs.</summary>
public sealed class TileEntity : SpriteNode
{
    private readonly TileCtrl m_Ctrl;
    private SpriteNode? m_Highlight;
    private MapLabel? m_Meter;

    public TileEntity(TileCtrl ctrl) : base(null, "Tile")
    {
        (m_Ctrl, LocalPosition, Layer) = (ctrl, ctrl.Pos, SortingLayers.Ground);
        Order = 1;
        Attach(new TileEntityInteractive(ctrl));
        UpdateInfo();
    }

    public void UpdateInfo()
    {
        bool isLight = (m_Ctrl.X + m_Ctrl.Y & 1) == 0;
        // Without its tiles, living land is the painted ground.
        Sprite = m_Ctrl.IsDead || SettingManager.MeshSetting ? Sprites.Get($"Tile/{(m_Ctrl.IsDead ? "dead" : "")}{(isLight ? "light" : "dark")}") : null;
    }

    /// <summary>Marks the tile; no colour takes the mark away.</summary>
    public void ShowHighlight(string? picture)
    {
        if (picture == null)
        {
            m_Highlight?.Destroy();
            m_Highlight = null;
            return;
        }
        m_Highlight ??= Add(new SpriteNode { Layer = SortingLayers.Ground, Order = 2 });
        m_Highlight.Sprite = Sprites.Get("Tile/" + picture);
    }

    /// <summary>Shows for a while how much dew the land still needs.</summary>
    public void ShowDeadProgressMeter()
    {
        if (m_Ctrl.IsDead)
        {
            m_Meter?.Destroy();
            m_Meter = Add(new MapLabel($"{m_Ctrl.MaxHealingPoint - m_Ctrl.DisplayedHealingPoint}/{m_Ctrl.MaxHealingPoint}", "Item/Currency/4") { LocalPosition = new Vector3(0, 2.2f, -0.01f) });
            m_Meter.Scope.Delay(3, m_Meter.Destroy);
        }
    }
}
