namespace Vantry.Game;

/// <summary>The entity of a tile: its picture, and what a tap on it touches.</summary>
public sealed class TileEntity : Entity
{
    private const float c_HealingSeconds = 0.3f;
    private static readonly SKColor s_Highlight = new(175, 255, 188);

    private CheckerboardEntity? m_CheckerboardEntity;
    private int m_CheckerboardEntityId;
    private int m_HighlightEntityId;

    public TileCtrl? Ctrl { get; private set; }

    /// <summary>What a tap on the land itself touches.</summary>
    public TileEntityInteractive? Land { get; private set; }

    /// <summary>The health of the land; null while it is living.</summary>
    public FilledWithDeath_Component? DeathComponent { get; private set; }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (TileEntityData)userData!;
        Ctrl = data.Ctrl;
        Name = $"TileEntity [{Ctrl.X},{Ctrl.Y}]";
        TryAddDeathComponent(0, 0);
        TryUpdateCheckerboard();
        InitInteractive();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideCheckerboard();
        HideHighlight(isShutdown);

        // Only the display ends here. The land itself stays dead.
        DeathComponent?.Release();
        DeathComponent = null;
        Ctrl = null;
        base.OnHide(isShutdown, userData);
    }

    /// <summary>Shows the tile's new data.</summary>
    public void UpdateInfo()
    {
        // The server's data counts, even if dew is still on its way.
        DeathComponent?.Release();
        DeathComponent = null;
        TryAddDeathComponent(0, 0);
        TryUpdateCheckerboard();
    }

    /// <param name="currDeathHP">The dew that the land needs; 0 to take it from the tile's data.</param>
    /// <param name="maxDeathHP">The dew that it needed at first; 0 to take it from the tile's data.</param>
    public void TryAddDeathComponent(int currDeathHP, int maxDeathHP)
    {
        if (DeathComponent == null && Ctrl is { Dead: true, Info: var info })
        {
            DeathComponent = FilledWithDeath_Component.Create(
                this,
                currDeathHP < 1 ? info.CurrHealingPoint : currDeathHP,
                maxDeathHP < 1 ? info.MaxHealingPoint : maxDeathHP,
                isNeedSetAlignVisuals: false
            );
        }
    }

    public void RemoveDeathComponent()
    {
        if (DeathComponent != null)
        {
            DeathComponent.Release();
            DeathComponent = null;
            TryUpdateCheckerboard();
        }
    }

    /// <summary>Gives the land its colours back, with a flash.</summary>
    internal void PlayHealed()
    {
        Effects.Play("HaveHealedEff", MapMgr.Instance.Root, Ctrl!.Pos);
        WhileShown.Delay(
            c_HealingSeconds,
            () =>
            {
                RemoveDeathComponent();
                if (Ctrl?.Occupant is { } item)
                {
                    ItemMgr.Instance.OnCreateItemToChackGuide(item);
                }
            }
        );
    }

    /// <summary>Shows that dew has landed here.</summary>
    public void SetDisplayedCurrHPAndRefreshProgressMeter(int displayedCurrHP)
    {
        if (DeathComponent == null)
        {
            return;
        }

        if (Ctrl!.Occupant is not { } item)
        {
            DeathComponent.SetDisplayedCurrHPAndRefreshProgressMeter(
                displayedCurrHP,
                new Vector2(0, 2 * GameUtility.GetTileYMargins()),
                displayedCurrHP <= 0 ? Heal : null
            );
            return;
        }

        DeathComponent.SetDisplayedCurrHP(displayedCurrHP);

        // An item on several tiles lives when all of them do.
        if (item.Entity is MergeItemEntity entity)
        {
            entity.RefreshDeadProgressMeter(HealItem);
        }
        else if (item.Entity == null && item.MetaTile?.GetTotalCurrDeathHP() <= 0)
        {
            HealItem();
        }

        void HealItem()
        {
            PlayHealingSound();
            item.ImmediateHealingDeath();
        }

        void Heal()
        {
            if (Available)
            {
                PlayHealingSound();
                TileMgr.Instance.ImmediateHealingDeadTile(Ctrl);
            }
        }
    }

    /// <summary>Shows for a moment how much dew the land still needs.</summary>
    public void ShowDeadProgressMeter()
    {
        if (Ctrl?.Occupant is { } item)
        {
            item.Entity?.AsMergeItem?.ShowDeadProgressMeter();
        }
        else
        {
            DeathComponent?.ShowDeadProgressMeter(new Vector2(0, 1.4f * GameUtility.GetTileYMargins()));
        }
    }

    /// <summary>What a tap on the tile touches: the item on it, the sign of a fog area that is for sale, or the land itself.</summary>
    public EntityInteractive? GetInteractiveComponent() =>
        Ctrl switch
        {
            null => null,
            // Only set while the home is furnished.
            { OverlapOccupant: { } above } => above.Entity?.InteractiveComponent,
            { Occupied: true, Dead: true } => Land,
            { Occupant: { } item } => item.Entity?.InteractiveComponent,
            { Clouded: true } => null,
            { Fogged: true, FogArea: { UIFogUnlockSignEntity: { } sign, DRFogArea.BuyProduct_Ref: not null } } => sign.InteractiveComponent,
            _ => Land,
        };

    public void TryUpdateCheckerboard()
    {
        if (Ctrl is not { IsPierced: false, Clouded: false, IsPlank: false } || MapMgr.Instance.MapId == Map.Stage)
        {
            return;
        }

        if (m_CheckerboardEntityId != 0)
        {
            m_CheckerboardEntity?.TryUpdateShow(this);
            return;
        }

        m_CheckerboardEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CheckerboardEntity>(
            "Tile/CheckerboardEntity",
            "Tile",
            110,
            new CheckerboardEntityData(m_CheckerboardEntityId, Node.LocalPosition)
            {
                CoordX = Ctrl.X,
                CoordY = Ctrl.Y,
                OnShow = entity =>
                {
                    m_CheckerboardEntity = entity;
                    GameEntry.Entity.AttachEntity(entity, this);
                    entity.TryUpdateShow(this);
                },
            }
        );
    }

    public void HideCheckerboard()
    {
        GameEntry.Entity.TryHideEntity(m_CheckerboardEntityId);
        m_CheckerboardEntityId = 0;
        m_CheckerboardEntity = null;
    }

    /// <summary>Highlights an area with its lower left corner here, where a new item would stand.</summary>
    public void ShowHighlight(int width, int height)
    {
        if (m_HighlightEntityId != 0)
        {
            return;
        }

        m_HighlightEntityId = GameEntry.Entity.GenerateSerialId();
        var middle = GameUtility.GetTileV3PosByCoord(Ctrl!.X + width / 2f - 0.5f, Ctrl.Y + height / 2f - 0.5f, needPrecise: true);
        GameEntry.Entity.ShowEntity<HighlightEntity>(
            $"Tile/TileViewGrid{width}x{height}Entity",
            "Tile",
            90,
            new HighlightEntityData(m_HighlightEntityId, middle) { Color = s_Highlight }
        );
    }

    public void HideHighlight(bool isShutdown = false)
    {
        GameEntry.Entity.TryHideEntity(m_HighlightEntityId, null, isShutdown);
        m_HighlightEntityId = 0;
    }

    public override string ToString() => $"地块[{Ctrl?.X},{Ctrl?.Y}]";

    private void InitInteractive()
    {
        Land = null;
        if (Ctrl is { IsPierced: false, Decorated: false })
        {
            Land = MapMgr.Instance.IsInHomeMap ? Node.GetOrAdd<MockTileEntityInteractive>() : Node.GetOrAdd<MergeTileEntityInteractive>();
            Land.Init(this);
        }
    }

    private void PlayHealingSound() => GameEntry.Sound.PlaySound(SoundId.Heal, place: Node.LocalPosition.ToVector2());
}

public sealed class TileEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public required TileCtrl Ctrl { get; init; }
    public Action<TileEntity>? OnShow { get; init; }
}
