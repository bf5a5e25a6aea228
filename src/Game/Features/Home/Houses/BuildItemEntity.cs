namespace Vantry.Game;

/// <summary>A house on the street, with the elf that works there. Facilities that show more derive from it.</summary>
public class BuildItemEntity : MockItemEntity
{
    private readonly EntityWidget<UIBuildRedDotEntity> m_UIBuildRedDot = new();
    private int m_WorkElfEntityId;

    public BuildItemCtrl BuildCtrl => (BuildItemCtrl)Ctrl;

    /// <summary>Not while the player looks at another house, or furnishes the street.</summary>
    public bool CanShowEntityUI => BuildingMgr.Instance.CanShowEntityUI(BuildCtrl);

    /// <summary>None while nobody works there, or until the elf shows.</summary>
    public BuildWorkElfEntity? WorkElfEntity { get; private set; }

    public override void OnClick()
    {
        base.OnClick();
        OnClickBuild();
    }

    /// <summary>A ruin asks for its repair. Friends' houses may be closed to visitors.</summary>
    public virtual void OnClickBuild()
    {
        const int friendsOnly = 1;
        if (MapMgr.Instance.isFriendMap && (Info.IsBuildingToBeRepaired || BuildCtrl.BuildDef.FriendOperate == 0
            || BuildCtrl.BuildDef.FriendOperate == friendsOnly && FriendManager.Instance.FriendUserData is not { IsFriend: true }))
        {
            return;
        }
        PlayTapped();
        if (Info.IsBuildingToBeRepaired)
        {
            GameEntry.UI.OpenUIForm(UIFormId.BuildingRestorationForm, BuildCtrl);
        }
        else
        {
            BuildCtrl.OpenBuildForm();
        }
    }

    /// <summary>Shows the elf that works there, or nobody.</summary>
    public virtual void RefreshWorkElf()
    {
        HideWorkElf(false);
        if (BuildCtrl.WorkInBuildElfInfo is not { } elf)
        {
            return;
        }
        m_WorkElfEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<BuildWorkElfEntity>(EntityExtension.GetElfEntityAssetPath(elf), "Item", 100,
            new BuildWorkElfEntityData(m_WorkElfEntityId, Node.LocalPosition)
            {
                ElfDef = elf.DRElf, BuildEntity = this, OnClick = OnClickBuild, OnShow = OnShowWorkElf
            });
    }

    public virtual void HideWorkElf(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_WorkElfEntityId, null, isShutdown);
        (m_WorkElfEntityId, WorkElfEntity) = (0, null);
    }

    /// <summary>The house and its elf work, or rest.</summary>
    public virtual void UpdateWorkStatus()
    {
        Node.Get<HouseBody>()?.SetWorking(BuildCtrl.IsBuildWorking);
        if (BuildCtrl.IsBuildWorking)
        {
            WorkElfEntity?.ToWork(true);
        }
        else
        {
            WorkElfEntity?.ToIdle(true);
        }
    }

    /// <summary>What floats over it goes away.</summary>
    /// <param name="isShutdown">The program ends.</param>
    public virtual void HideBuildEntityUI(bool isShutdown) => HideBuildRedDotEntityUI(isShutdown);

    /// <summary>What should float over it comes back.</summary>
    public virtual void RefreshBuildEntityUI()
    {
        if (!MapMgr.Instance.isFriendMap && Info.IsNormalStatus)
        {
            RefreshBuildRedDotEntityUI();
        }
    }

    /// <summary>It could have its next level.</summary>
    public virtual void RefreshBuildRedDotEntityUI()
    {
        if (BuildCtrl.CantLevelUpBuild || BuildCtrl.RedDot is not { } mark)
        {
            HideBuildRedDotEntityUI(false);
        }
        else
        {
            ShowBuildRedDot(mark.GetOrAddChild("LevelUp"), Texts.Say("可升级"));
        }
    }

    /// <summary>A mark over the house, seen while it is set. Who looks at the house has a button for it.</summary>
    protected void ShowBuildRedDot(RedDotNode mark, string text)
    {
        if (BuildingMgr.Instance.IsProhibitShowAllBuildEntityUI)
        {
            return;
        }
        if (m_UIBuildRedDot.Entity is { } shown)
        {
            shown.SerRedDot(mark, text);
            return;
        }
        var corner = new Vector2(GameUtility.GetTileXMargins() * (Info.W - 1), GameUtility.GetTileYMargins() * Info.H);
        m_UIBuildRedDot.Show("EntityUI/UIBuildRedDot",
            id => new UIBuildRedDotEntityData(id, Node.LocalPosition, corner, SortingGroup.Layer, 9)
            {
                RedDotNode = mark, Text = text, Clicked = OnClickBuild
            });
    }

    public void HideBuildRedDotEntityUI(bool isShutdown) => m_UIBuildRedDot.Hide(isShutdown);

    /// <summary>Whoever stands there can't be seen for its walls. They are less wide than its picture, which has a garden on both sides.</summary>
    public bool Hides(Vector2 place)
    {
        var picture = (AnimComponent.AnimTarget.Find("Body") as SpriteNode)?.LocalBounds ?? default;
        var behind = place - Node.Position.ToVector2();
        return behind.Y > 0 && behind.Y < picture.Bottom - GameUtility.GetTileYMargins() && Math.Abs(behind.X) < picture.Width * 0.4f;
    }

    /// <summary>Before or behind others, wherever it stands.</summary>
    public virtual void SetDepth(float depth) => SetLoaclPosZ(depth);

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        RefreshLevel();
        RefreshWorkElf();
        RefreshBuildEntityUI();
        WhileShown.Subscribe<DressChangeSkinSucElftEventArgs>(e =>
        {
            if (BuildCtrl.WorkInBuildElfInfo?.ElfServerId is { } elf && (e.wear.Exists(each => each.ElfId == elf) || e.take.Exists(each => each.ElfId == elf)))
            {
                RefreshWorkElf();
            }
        });
        WhileShown.Subscribe<BuildLevelUpdateEventArgs>(e =>
        {
            if (e.BuildItemCtrl == Ctrl)
            {
                RefreshLevel();
                RefreshBuildRedDotEntityUI();
            }
        });
        UpdateWorkStatus();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideBuildEntityUI(isShutdown);
        HideWorkElf(isShutdown);
        Node.Get<HouseBody>()?.SetWorking(false);
        base.OnHide(isShutdown, userData);
    }

    private void RefreshLevel() => Node.Get<HouseBody>()?.SetLevel(BuildCtrl.BuildInfo.Level);

    private void OnShowWorkElf(BuildWorkElfEntity elf)
    {
        WorkElfEntity = elf;
        GameEntry.Entity.AttachEntity(elf, this, Node.GetBelow<MountPoint>()?.Node ?? AnimComponent.AnimTarget);
        (elf.Node.LocalPosition, elf.Node.LocalRotation, elf.Node.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        if (!BuildCtrl.IsBuildWorking)
        {
            elf.PlayEmoji(elf.ElfDef.RandomClickEmojiName);
        }
        UpdateWorkStatus();
    }
}
