using GameExpand;

namespace Vantry.Game;

/// <summary>
/// A player's figure on a map. The player's own figure decides itself what it does. Those of visitors do what the server reports.
/// </summary>
public sealed class PlayerRoleEntity : Entity
{
    private const string c_IdleTime = "IdleTime";
    private const string c_AppearTarget = "AppearTargetPos";
    private const string c_MoveType = "MoveType";
    private const string c_MoveTarget = "MoveTargetPos";

    // The area in which a finger touches the figure. Its feet aren't in it, so that what stands there can be touched.
    private static readonly Vector2 s_TouchSize = new(1.7f, 1.7f);
    private static readonly Vector2 s_TouchOffset = new(0, 2.8f);
    private static readonly Vector2 s_BubbleOffset = new(0, 5.7f);

    // The weights of what the figure does after it has stood for a while, by the numbers that <see cref="SetNextState"/> knows.
    private static readonly Dictionary<int, float> s_AfterIdleWeights = new()
    {
        [1] = 0.2f,
        [3] = 0.2f,
        [0] = 0.6f,
    };

    private readonly EntityWidget<UIInteractiveEntity> m_UIInteractive = new();
    private Fsm<PlayerRoleEntity>? m_RoleFSM;
    private PlayerRoleEntityData? m_playerRoleEntityData;
    private int m_SelectedEntityId;
    private bool m_AreFollowersHidden;

    /// <summary>How a movement is reported to others.</summary>
    internal static class MoveType
    {
        public const int Path = 1;
        public const int Straight = 2;
        public const int Appear = 3;
    }

    public bool IsUserSelf { get; private set; }

    /// <summary>Whether the button for a story floats over the figure. It stands still then.</summary>
    public bool IsBubbleShown { get; private set; }
    public PlayerRoleEntityInterative InteractiveComponent { get; private set; } = null!;
    public PlayerRoleEntitySpineAnim SpineAnim { get; private set; } = null!;

    public bool IsInASelectableState => IsUserSelf;
    public bool IsInADraggableState => !MapMgr.Instance.isFriendMap || IsUserSelf;

    /// <summary>Whether the figure can be touched. That isn't possible during a new player's first guide.</summary>
    public bool CheckCanSelect() =>
        IsUserSelf && (UserDataManager.Instance.GetLevel() > 1 || MapGuides.Instance.JustCheckGuide(GuideID.NewUser_14) == GuideID.None);

    /// <param name="idleTime">The time in seconds; 0 for the usual one. With a negative one the figure stands until it gets another
    /// order.</param>
    public void ToIdle(int idleTime)
    {
        SetParameter(c_IdleTime, idleTime == 0 ? null : (double)idleTime);
        ChangeState<PlayerRoleIdleState>(true);
    }

    /// <summary>Lets the figure disappear, and appear somewhere else.</summary>
    public void ToAppearIdle(Vector3 targetPos, int idleTime)
    {
        NotifyMove(Node.LocalPosition, targetPos, MoveType.Appear);
        SetParameter(c_AppearTarget, targetPos);
        ToIdle(idleTime);
    }

    /// <param name="target">Where to; null for a random place.</param>
    public void ToMove(Vector3? target = null)
    {
        if (IsUserSelf)
        {
            SetParameter(c_MoveType, MoveType.Path);
            SetParameter(c_MoveTarget, target);
            ChangeState<PlayerRoleMoveState>(true);
        }
    }

    /// <summary>Makes the figure follow the finger.</summary>
    public void ToDrag() => ChangeState<PlayerRoleDragState>(true);

    /// <param name="currentState">What the figure has just done: 0 stood, 1 walked.</param>
    public void SetNextState(int currentState)
    {
        if (currentState is not (0 or 1))
        {
            return;
        }

        // With a story to tell it stands, so that players can tap the button over it.
        if (IsBubbleShown)
        {
            ToIdle(0);
        }
        else if (currentState == 0 ? RandomUtility.RandomElementWeighted(s_AfterIdleWeights) is 1 or 3 : Random.Shared.NextSingle() <= 0.5f)
        {
            ToMove();
        }
        else
        {
            ToIdle(0);
        }
    }

    /// <summary>Moves a visitor as it moves on the screen of its own player.</summary>
    public void MovePos(ACTION_CHANGE_DATA data)
    {
        if (IsUserSelf)
        {
            return;
        }

        Node.LocalPosition = PlaceOf(data.BeforeCoord);
        var target = PlaceOf(data.AfterCoord);
        switch (data.MoveType)
        {
            case MoveType.Path or MoveType.Straight:
                SetParameter(c_MoveTarget, target);
                SetParameter(c_MoveType, data.MoveType);
                ChangeState<PlayerRoleMoveState>(true);
                break;
            case MoveType.Appear:
                ToAppearIdle(target, 0);
                break;
        }

        static Vector3 PlaceOf(ACTION_CHANGE_INFO? place) => GameUtility.GetPosZUpdate(new Vector2(place?.X ?? 0, place?.Y ?? 0));
    }

    public void NotifyMove(Vector3 startPos, Vector3 targetPos, int moveType)
    {
        if (IsUserSelf)
        {
            RoleMgr.Instance.NotifyFRIEND_PROTAGONIST_ACTION_CHANGE(startPos, targetPos, moveType);
        }
    }

    /// <param name="skinList">The new clothes of a visitor; null to use the known ones.</param>
    public void UpdateSkin(List<int>? skinList = null)
    {
        if (skinList != null)
        {
            m_playerRoleEntityData?.SkinList = skinList;
        }

        IEnumerable<int> parts = IsUserSelf
            ? UserDataManager.Instance.UserCurrentPartTypeIdDicts.OrderBy(static part => part.Key).Select(static part => part.Value)
            : m_playerRoleEntityData?.SkinList ?? [];
        SpineAnim.skeletonAnimation?.Figure.Skin = AvatarBody.SkinOf(parts);
    }

    /// <summary>Shows or hides the button for a story that the figure has to tell.</summary>
    public void TryShowUIEntity()
    {
        bool isWanted = UserDataManager.Instance.IsRoleEventDue;
        if (isWanted == IsBubbleShown)
        {
            return;
        }

        IsBubbleShown = isWanted;
        if (!isWanted)
        {
            m_UIInteractive.Hide();
            return;
        }

        m_UIInteractive.Show(
            "EntityUI/UIInteractive",
            id => new UIInteractiveEntityData(id, Node.LocalPosition, s_BubbleOffset, SortingLayers.ItemAndElf, 9)
            {
                IsShowRoleInteractiveUI = true,
                ClickToUse = UserDataManager.Instance.OpenRoleEvent,
            }
        );

        if (m_RoleFSM?.CurrentState is PlayerRoleMoveState)
        {
            ToIdle(0);
        }
    }

    public void ShowSelected()
    {
        if (m_SelectedEntityId == 0)
        {
            m_SelectedEntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<HighlightEntity>(
                "Tile/SelectedElfEntity",
                "Tile",
                90,
                new HighlightEntityData(m_SelectedEntityId, Node.LocalPosition)
            );
        }
    }

    public void HideSelected()
    {
        GameEntry.Entity.TryHideEntity(m_SelectedEntityId);
        m_SelectedEntityId = 0;
    }

    /// <summary>Hides or shows what follows the figure.</summary>
    public void SetFllowEntityStatus(bool isHide)
    {
        m_AreFollowersHidden = isHide;
        Follow();
    }

    /// <summary>Sets the figure's depth to that of the land below it.</summary>
    public void CheckPos()
    {
        var (x, y) = GameUtility.FindCoordByTilePos(Node.LocalPosition.ToVector2());
        Node.LocalPosition = Node.LocalPosition with { Z = GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true).Z };
    }

    public void ChangeState<T>(bool isForced)
        where T : PlayerRoleStateBase
    {
        if (m_RoleFSM is { CurrentState: PlayerRoleStateBase current } fsm && (isForced || current is not T) && fsm.HasState(typeof(T)))
        {
            current.ExternalChangeState(fsm, typeof(T));
        }
    }

    internal static (double? Seconds, Vector3? Appearing) TakeIdle(Fsm<PlayerRoleEntity> fsm) =>
        (fsm.TakeData(c_IdleTime, out double seconds) ? seconds : null, fsm.TakeData(c_AppearTarget, out Vector3 place) ? place : null);

    internal static (int? Type, Vector3? Target) TakeMove(Fsm<PlayerRoleEntity> fsm) =>
        (fsm.TakeData(c_MoveType, out int type) ? type : null, fsm.TakeData(c_MoveTarget, out Vector3 place) ? place : null);

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        var sorting = Node.GetOrAdd<SortingGroup>();
        sorting.Layer = SortingLayers.ItemAndElf;
        sorting.Order = 0;
        Node.Attach(new BoxCollider { Size = s_TouchSize, Offset = s_TouchOffset });
        InteractiveComponent = Node.GetOrAdd<PlayerRoleEntityInterative>();
        InteractiveComponent.Init(this);
        SpineAnim = Node.GetOrAdd<PlayerRoleEntitySpineAnim>();
        Node.Attach(Glow.Shimmer(2));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_playerRoleEntityData = (PlayerRoleEntityData)userData!;
        IsUserSelf = m_playerRoleEntityData.IsUserSelf;
        InteractiveComponent.EnableCollider(CheckCanSelect());
        SpineAnim.Init(this);
        UpdateSkin();

        m_RoleFSM = new Fsm<PlayerRoleEntity>(
            this,
            PlayerRoleIdleState.Create(),
            PlayerRoleMoveState.Create(),
            PlayerRoleDragState.Create()
        );

        m_RoleFSM.Start<PlayerRoleIdleState>();
        m_playerRoleEntityData.OnShow?.Invoke(this);
        Node.GetOrAdd<SpineItem>().OnRegisterItem(Id, forceIndependent: true, "");
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        m_RoleFSM?.Update(elapseSeconds, realElapseSeconds);
        Follow();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        DestroyFSM();
        if (!isShutdown)
        {
            SetFllowEntityStatus(false);
            HideSelected();
        }

        m_UIInteractive.Hide(isShutdown);
        IsBubbleShown = false;
        m_playerRoleEntityData = null;
        base.OnHide(isShutdown, userData);
    }

    // Sets a parameter for the next state.
    private void SetParameter(string name, object? value)
    {
        if (value != null)
        {
            m_RoleFSM?.SetData(name, value);
        }
    }

    private void Follow()
    {
        if (m_UIInteractive.Entity is { } bubble)
        {
            bubble.Node.ActiveSelf = !m_AreFollowersHidden;
            bubble.UpdatePos(Node.LocalPosition);
        }

        if (m_SelectedEntityId != 0 && GameEntry.Entity.GetGameEntity(m_SelectedEntityId) is { } highlight)
        {
            highlight.Node.ActiveSelf = !m_AreFollowersHidden;
            highlight.Node.LocalPosition = Node.LocalPosition;
        }
    }

    private void DestroyFSM()
    {
        if (m_RoleFSM is { } fsm)
        {
            PlayerRoleStateBase[] states = [.. fsm.States.OfType<PlayerRoleStateBase>()];
            fsm.Destroy();
            m_RoleFSM = null;
            Array.ForEach(states, static state => state.Release());
        }
    }
}
