namespace Vantry.Game;

/// <summary>A building on the street, with the elf that works there. Facilities that show more derive from this class.</summary>
public class BuildItemEntity : MockItemEntity
{
    private static readonly SKColor s_Light = Theme.Gold.Lighten(0.3f);

    private readonly EntityWidget<UIBuildRedDotEntity> m_UIBuildRedDot = new();
    private int m_WorkElfEntityId;

    public BuildItemCtrl BuildCtrl => (BuildItemCtrl)Ctrl;

    /// <summary>False while the form of another building is open, and in edit mode.</summary>
    public bool CanShowEntityUI => BuildingMgr.Instance.CanShowEntityUI(BuildCtrl);

    private SpriteNode? Body => AnimComponent.AnimTarget.Find("Body") as SpriteNode;

    /// <summary>The elf that works there; null if there is none, or until it is loaded.</summary>
    public BuildWorkElfEntity? WorkElfEntity { get; private set; }

    public override void OnClick()
    {
        base.OnClick();
        OnClickBuild();
    }

    /// <summary>Lights the house up. It hides its own tiles, so outside edit mode the light is around its picture.</summary>
    public override void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor)
    {
        if (OperateMgr.Instance.EnabledEditMode)
        {
            base.ShowHighlight(isShowToQuality, isForcedSetColor, forcedColor);
        }
        else
        {
            Body?.OutlineColor = s_Light;
        }
    }

    public override void HideHighlight(bool isShutdown)
    {
        Body?.OutlineColor = default;
        base.HideHighlight(isShutdown);
    }

    /// <summary>Opens the building's form, or the repair form of a ruin. A friend's building may be closed to visitors.</summary>
    public virtual void OnClickBuild()
    {
        const int friendsOnly = 1;
        if (
            MapMgr.Instance.isFriendMap
            && (
                Info.IsBuildingToBeRepaired
                || BuildCtrl.BuildDef.FriendOperate == 0
                || BuildCtrl.BuildDef.FriendOperate == friendsOnly && FriendManager.Instance.FriendUserData is not { IsFriend: true }
            )
        )
        {
            return;
        }

        PlayTapped();
        if (Info.IsBuildingToBeRepaired)
        {
            // Ends the selection, as the forms of houses do, so that the next tap counts as the first one, however this form is closed.
            InteractiveComponent?.HideSeletedInteractiveUI(true);
            GameEntry.UI.OpenUIForm(UIFormId.BuildingRestorationForm, BuildCtrl);
        }
        else
        {
            BuildCtrl.OpenBuildForm();
        }
    }

    /// <summary>Shows the elf that works there, or hides it if nobody does any more.</summary>
    public virtual void RefreshWorkElf()
    {
        HideWorkElf(false);
        if (BuildCtrl.WorkInBuildElfInfo is not { } elf)
        {
            return;
        }

        m_WorkElfEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<BuildWorkElfEntity>(
            EntityExtension.GetElfEntityAssetPath(elf),
            "Item",
            100,
            new BuildWorkElfEntityData(m_WorkElfEntityId, Node.LocalPosition)
            {
                ElfDef = elf.DRElf,
                BuildEntity = this,
                OnClick = OnClickBuild,
                OnShow = OnShowWorkElf,
            }
        );
    }

    public virtual void HideWorkElf(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_WorkElfEntityId, null, isShutdown);
        m_WorkElfEntityId = 0;
        WorkElfEntity = null;
    }

    /// <summary>Plays the working or the idle animations of the building and its elf.</summary>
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

    /// <summary>Hides the widgets over the building.</summary>
    /// <param name="isShutdown">Whether the program is about to end.</param>
    public virtual void HideBuildEntityUI(bool isShutdown) => HideBuildRedDotEntityUI(isShutdown);

    /// <summary>Shows the widgets over the building again.</summary>
    public virtual void RefreshBuildEntityUI()
    {
        if (!MapMgr.Instance.isFriendMap && Info.IsNormalStatus)
        {
            RefreshBuildRedDotEntityUI();
        }
    }

    /// <summary>Shows a mark if the building can have its next level.</summary>
    public virtual void RefreshBuildRedDotEntityUI()
    {
        if (BuildCtrl.CantLevelUpBuild || BuildCtrl.RedDot is not { } mark)
        {
            HideBuildRedDotEntityUI(false);
        }
        else
        {
            ShowBuildRedDot(mark.GetOrAddChild("LevelUp"), Texts.Get("UI/Operate/CanLevelUp"));
        }
    }

    /// <summary>Shows a mark over the building while a red dot is set. In the building's form a button takes its place.</summary>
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
        m_UIBuildRedDot.Show(
            "EntityUI/UIBuildRedDot",
            id => new UIBuildRedDotEntityData(id, Node.LocalPosition, corner, SortingGroup.Layer, 9)
            {
                RedDotNode = mark,
                Text = text,
                Clicked = OnClickBuild,
            }
        );
    }

    public void HideBuildRedDotEntityUI(bool isShutdown) => m_UIBuildRedDot.Hide(isShutdown);

    /// <summary>Sets the depth at which the building is drawn, whatever its place.</summary>
    public virtual void SetDepth(float depth) => SetLoaclPosZ(depth);

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        RefreshLevel();
        RefreshWorkElf();
        RefreshBuildEntityUI();
        WhileShown.Subscribe<DressChangeSkinSucElftEventArgs>(e =>
        {
            if (
                BuildCtrl.WorkInBuildElfInfo?.ElfServerId is { } elfId
                && (e.wear.Exists(dress => dress.ElfId == elfId) || e.take.Exists(dress => dress.ElfId == elfId))
            )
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
        GameEntry.Entity.AttachEntity(elf, this, Node.GetInChildren<MountPoint>()?.Node ?? AnimComponent.AnimTarget);
        elf.Node.LocalPosition = Vector3.Zero;
        elf.Node.LocalRotation = Quaternion.Identity;
        elf.Node.LocalScale = Vector3.One;
        if (!BuildCtrl.IsBuildWorking)
        {
            elf.PlayEmoji(elf.ElfDef.RandomClickEmojiName);
        }

        UpdateWorkStatus();
    }
}
