namespace Vantry.Game;

/// <summary>What is seen of a tile, and what a tap on it reaches.</summary>
public sealed class TileEntity : Entity
{
    private const float c_HealingTime = 0.3f;
    private static readonly SKColor s_Highlight = new(175, 255, 188);

    private TileEntityInteractive? m_Interactive;
    private CheckerboardEntity? m_CheckerboardEntity;
    private int m_CheckerboardEntityId, m_HighlightEntityId;

    public TileCtrl? Ctrl { get; private set; }

    /// <summary>There while the land is dead.</summary>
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
        // Gone from sight isn't healed: the record stays as it is.
        DeathComponent?.Release();
        (DeathComponent, Ctrl) = (null, null);
        base.OnHide(isShutdown, userData);
    }

    /// <summary>The tile's record has changed.</summary>
    public void UpdateInfo()
    {
        // What the server says now holds, whatever was on its way.
        DeathComponent?.Release();
        DeathComponent = null;
        TryAddDeathComponent(0, 0);
        TryUpdateCheckerboard();
    }

    /// <param name="currDeathHP">What the land needs; 0 takes it from the record.</param>
    /// <param name="maxDeathHP">The same for what it needed in all.</param>
    public void TryAddDeathComponent(int currDeathHP, int maxDeathHP)
    {
        if (DeathComponent == null && Ctrl is { Dead: true, Info: var info })
        {
            DeathComponent = FilledWithDeath_Component.Create(this, currDeathHP < 1 ? info.CurrHealingPoint : currDeathHP,
                maxDeathHP < 1 ? info.MaxHealingPoint : maxDeathHP, false);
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

    /// <summary>The land lives: it gets its colour back in a flash.</summary>
    public void PlayHealed()
    {
        Effects.Play("HaveHealedEff", MapMgr.Instance.Root, Ctrl!.Pos);
        WhileShown.Delay(c_HealingTime, () =>
        {
            RemoveDeathComponent();
            if (Ctrl?.Occupant is { } item)
            {
                ItemMgr.Instance.OnCreateItemToChackGuide(item);
            }
        });
    }

    /// <summary>Healing has landed here.</summary>
    public void SetDisplayedCurrHPAndRefreshProgressMeter(int displayedCurrHP)
    {
        if (DeathComponent == null)
        {
            return;
        }
        if (Ctrl!.Occupant is not { } item)
        {
            DeathComponent.SetDisplayedCurrHPAndRefreshProgressMeter(displayedCurrHP, new Vector2(0, 2 * GameUtility.GetTileYMargins()),
                displayedCurrHP <= 0 ? Heal : null);
            return;
        }
        DeathComponent.SetDisplayedCurrHP(displayedCurrHP);
        // What stands on several tiles lives when all of them do.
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

    /// <summary>Shows for a while what the land still needs.</summary>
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

    /// <summary>What a tap here reaches: the thing that stands here, the sign of a fog area that is for sale, or the land itself.</summary>
    public EntityInteractive? GetInteractiveComponent() => Ctrl switch
    {
        null => null,
        // Only while the home is furnished.
        { OverlapOccupant: { } above } => above.Entity?.InteractiveComponent,
        { Occupied: true, Dead: true } => m_Interactive,
        { Occupant: { } item } => item.Entity?.InteractiveComponent,
        { Clouded: true } => null,
        { Fogged: true, FogArea: { UIFogUnlockSignEntity: { } sign, DRFogArea.BuyProduct_Ref: not null } } => sign.InteractiveComponent,
        _ => m_Interactive
    };

    public void TryUpdateCheckerboard()
    {
        if (Ctrl is not { IsPierced: false, Clouded: false, IsPlank: false } || MapMgr.Instance.MapId == MapMgr.StageMapId)
        {
            return;
        }
        if (m_CheckerboardEntityId != 0)
        {
            m_CheckerboardEntity?.TryUpdateShow(this);
            return;
        }
        m_CheckerboardEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CheckerboardEntity>("Tile/CheckerboardEntity", "Tile", 110,
            new CheckerboardEntityData(m_CheckerboardEntityId, Node.LocalPosition)
        {
            CoordX = Ctrl.X, CoordY = Ctrl.Y, OnShow = entity =>
            {
                m_CheckerboardEntity = entity;
                GameEntry.Entity.AttachEntity(entity, this);
                entity.TryUpdateShow(this);
            }
        });
    }

    public void HideCheckerboard()
    {
        GameEntry.Entity.TryHideEntity(m_CheckerboardEntityId);
        (m_CheckerboardEntityId, m_CheckerboardEntity) = (0, null);
    }

    /// <summary>Marks a piece of land with its lower left corner here, where something new would stand.</summary>
    public void ShowHighlight(int width, int height)
    {
        if (m_HighlightEntityId != 0)
        {
            return;
        }
        m_HighlightEntityId = GameEntry.Entity.GenerateSerialId();
        var middle = GameUtility.GetTileV3PosByCoord(Ctrl!.X + width / 2f - 0.5f, Ctrl.Y + height / 2f - 0.5f, true);
        GameEntry.Entity.ShowEntity<HighlightEntity>($"Tile/TileViewGrid{width}x{height}Entity", "Tile", 90,
            new HighlightEntityData(m_HighlightEntityId, middle) { Color = s_Highlight });
    }

    public void HideHighlight(bool isShutdown = false)
    {
        GameEntry.Entity.TryHideEntity(m_HighlightEntityId, null, isShutdown);
        m_HighlightEntityId = 0;
    }

    public override string ToString() => $"地块[{Ctrl?.X},{Ctrl?.Y}]";

    private void InitInteractive()
    {
        m_Interactive = null;
        if (Ctrl is { IsPierced: false, Decorated: false })
        {
            m_Interactive = MapMgr.Instance.IsInHomeMap ? Node.GetOrAdd<MockTileEntityInteractive>() : Node.GetOrAdd<MergeTileEntityInteractive>();
            m_Interactive.Init(this);
        }
    }

    private void PlayHealingSound() => GameEntry.Sound.PlaySound(20006, place: Node.LocalPosition.ToVector2());
}

public sealed class TileEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public required TileCtrl Ctrl { get; init; }
    public Action<TileEntity>? OnShow { get; init; }
}
