namespace Vantry.Game;

/// <summary>The travelling merchant. The figure stands where its raft has landed, speaks to players, and has a light at night.</summary>
public sealed class NPCRoleEntity : Entity
{
    internal const string NormalIdle = "NPCIsNormalIdle";

    private const float c_CameraSeconds = 0.5f;
    private const float c_OpeningSeconds = 0.2f;

    private static readonly Vector2 s_TouchSize = new(3.4f, 4.6f);
    private static readonly Vector2 s_BubbleOffset = new(0, 6);

    private readonly EntityWidget<UIInteractiveEntity> m_UIInteractive = new();
    private Fsm<NPCRoleEntity>? m_RoleFSM;
    private int m_LightEntityId;
    private bool m_IsBubbleShown;

    public NPCRoleEntityInterative InteractiveComponent { get; private set; } = null!;
    public NPCRoleEntitySpineAnim SpineAnim { get; private set; } = null!;
    public LightEntity? FollowLightEntity { get; private set; }

    /// <summary>Whether the shop is about to open. The player can't leave the map in the meantime.</summary>
    public bool isOpeningForm { get; private set; }

    public bool IsInASelectableState => true;
    public bool IsInADraggableState => false;

    private static IMerchantTrade Trade => RoleMgr.GetTrade()!;

    public void ToIdle(bool isNormalIdle)
    {
        m_RoleFSM?.SetData(NormalIdle, isNormalIdle);
        if (m_RoleFSM is { CurrentState: NPCRoleStateBase current } fsm)
        {
            current.ExternalChangeState(fsm, typeof(NPCRoleIdleState));
        }
    }

    /// <summary>Empty, because the merchant never moves.</summary>
    public void ToMove() { }

    public void TryShowUIEntity()
    {
        if (!m_IsBubbleShown)
        {
            m_IsBubbleShown = true;
            m_UIInteractive.Show(
                "EntityUI/UIInteractive",
                id => new UIInteractiveEntityData(id, Node.LocalPosition, s_BubbleOffset, SortingLayers.ItemAndElf, 9)
                {
                    // A tap on the button opens the shop, like one on the merchant.
                    IsShowRoleInteractiveUI = true,
                    ClickToUse = OnClick,
                }
            );
        }
    }

    /// <summary>Shows that the trade has begun, or hides the merchant after its end.</summary>
    public void MoveToStartPos()
    {
        if (!Trade.isOpen)
        {
            GameEntry.Entity.TryHideEntity(this);
        }
        else if (!Trade.isInPreview)
        {
            ToIdle(true);
        }
    }

    public void OnClick()
    {
        if (Trade.isInPreview)
        {
            GameEntry.UI.OpenUIForm(UIFormId.SocialTradePreviewForm);
            return;
        }

        if (isOpeningForm)
        {
            return;
        }

        isOpeningForm = true;
        ToIdle(true);
        GameEntry.CameraManager.SetCameraMove(Node.Position.ToVector2(), c_CameraSeconds);
        SetFriendMapMask(true);
        WhileShown.Run(DelayOpenForm());
    }

    public void UpdateLight()
    {
        if (WeatherMgr.Instance.CurrDRWeather is null or { DayNight: true })
        {
            LightHide();
        }
        else if (m_LightEntityId == 0)
        {
            m_LightEntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<LightEntity>(
                "Effect/SocialNightNPC",
                "Elf",
                100,
                new LightEntityData(m_LightEntityId, Node.LocalPosition)
                {
                    OnShow = light =>
                    {
                        FollowLightEntity = light;
                        GameEntry.Entity.AttachEntity(light, this, Node);
                        SpineAnim.FollowLightEntityInit();
                    },
                }
            );
        }
    }

    public void LightHide()
    {
        GameEntry.Entity.TryHideEntity(m_LightEntityId);
        m_LightEntityId = 0;
        FollowLightEntity = null;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        var sorting = Node.GetOrAdd<SortingGroup>();
        sorting.Layer = SortingLayers.ItemAndElf;
        sorting.Order = 0;
        Node.Attach(new BoxCollider { Size = s_TouchSize, Offset = new Vector2(0, s_TouchSize.Y / 2) });
        InteractiveComponent = Node.GetOrAdd<NPCRoleEntityInterative>();
        InteractiveComponent.Init(this);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        isOpeningForm = false;
        SpineAnim = Node.GetOrAdd<NPCRoleEntitySpineAnim>();
        SpineAnim.Init(this);
        WhileShown.Subscribe<WeatherUpdateEventArgs>(_ => UpdateLight());
        UpdateLight();
        m_RoleFSM = new Fsm<NPCRoleEntity>(this, NPCRoleIdleState.Create());
        m_RoleFSM.Start<NPCRoleIdleState>();
        ToIdle(!Trade.isInPreview);
        ((NPCRoleEntityData)userData!).OnShow?.Invoke(this);
        WhileShown.Subscribe<CloseUGuiFormEventArgs>(e =>
        {
            if (e.UIFormId == UIFormId.SocialTradeForm)
            {
                ToMove();
            }
        });

        Node.GetOrAdd<SpineItem>().OnRegisterItem(Id, forceIndependent: true, "");
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds) => m_UIInteractive.Entity?.UpdatePos(Node.LocalPosition);

    protected override void OnHide(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            LightHide();
            SetFriendMapMask(false);
        }

        m_UIInteractive.Hide(isShutdown);
        m_IsBubbleShown = false;
        if (m_RoleFSM is { CurrentState: NPCRoleStateBase state } fsm)
        {
            fsm.Destroy();
            state.Release();
        }

        m_RoleFSM = null;
        base.OnHide(isShutdown, userData);
    }

    private static void SetFriendMapMask(bool isOn) =>
        (GameEntry.UI.GetUIForm(UIFormId.FriendMapForm)?.Find("clickMask") as Node)?.ActiveSelf = isOn;

    private IEnumerator<Wait> DelayOpenForm()
    {
        yield return Wait.Seconds(c_CameraSeconds);
        int owner = MapMgr.Instance.isFriendMap ? RoleMgr.GetVisitedFriend() : 0;
        Trade.C_ACTIVITY_SOCIAL_MERCHANT_INFO(
            owner,
            () =>
            {
                // The player may be leaving the map by now.
                if (!Trade.HasGoodsOf(owner) || GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm))
                {
                    return;
                }

                GameEntry.UI.OpenUIForm(UIFormId.SocialTradeForm);
                if (owner == 0)
                {
                    Trade.C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => { });
                }
            }
        );
        SetFriendMapMask(false);
        yield return Wait.Seconds(c_OpeningSeconds);
        isOpeningForm = false;
    }
}

public abstract class NPCRoleStateBase : PooledState<NPCRoleEntity>;

/// <summary>The merchant waits for customers, or for goods.</summary>
public sealed class NPCRoleIdleState : NPCRoleStateBase
{
    private bool m_isNormalIdle;

    public static NPCRoleIdleState Create() => ReferencePool.Acquire<NPCRoleIdleState>();

    public override void Clear()
    {
        base.Clear();
        m_isNormalIdle = false;
    }

    protected override void OnEnter(Fsm<NPCRoleEntity> fsm)
    {
        base.OnEnter(fsm);
        if (fsm.TakeData(NPCRoleEntity.NormalIdle, out bool isNormalIdle))
        {
            m_isNormalIdle = isNormalIdle;
        }

        if (m_isNormalIdle)
        {
            Owner.SpineAnim.OnAnim_Idle();
        }
        else
        {
            Owner.SpineAnim.OnAnim_Empty();
        }
    }
}

/// <summary>The animations of the merchant. The light plays the same ones.</summary>
public sealed class NPCRoleEntitySpineAnim : EntitySpineAnim
{
    private NPCRoleEntity m_Owner = null!;
    private float m_TurnValue;
    private string m_CurrentAnimName = ElfBody.Idle;

    private Figure? Light => m_Owner.FollowLightEntity?.SpineAnim.skeletonAnimation?.Figure;

    public override void Init(Entity owner)
    {
        base.Init(owner);
        m_Owner = (NPCRoleEntity)owner;
        OnAnim_Turn(true);
    }

    public void OnAnim_Turn(bool isLeft)
    {
        m_TurnValue = isLeft ? 1 : -1;
        skeletonAnimation?.Figure.ScaleX = m_TurnValue;
        Light?.ScaleX = m_TurnValue;
    }

    public void OnAnim_Idle() => Play(ElfBody.Idle);

    public void OnAnim_Empty()
    {
        OnAnim_Turn(true);
        Play(MerchantBody.Empty);
    }

    public void FollowLightEntityInit()
    {
        Play(m_CurrentAnimName);
        Light?.ScaleX = m_TurnValue;
    }

    private void Play(string name)
    {
        m_CurrentAnimName = name;
        skeletonAnimation?.Figure.SetAnimation(name, loops: true);
        Light?.SetAnimation(name, loops: true);
    }
}
