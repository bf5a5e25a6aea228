/*
 * Keeps the figures on a map in step with the server: it reports the player's arrival, moves and
 * departure, and shows, dresses, moves and removes visitors as pushes come in. Loading the map
 * starts the player's figure and, on merge maps, the merchant. A figure gets its entity id at once
 * but is stored only when its OnShow runs, so both stages are tracked separately. Clothes and
 * moves that arrive in between wait in dictionaries until the figure is there. Leaving the map
 * sends the farewell message, hides the figures by id and forgets them.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>The figures on a map besides elves: the player's own, those of visitors, and the travelling merchant.</summary>
public sealed class RoleMgr : MonoSingLeton<RoleMgr>
{
    private const int c_Priority = 100;
    private const string c_Group = "Elf";

    // Where players arrive on a map.
    private static readonly Vector2 m_SpawnPos = new(-75.7f, 0);

    /// <summary>
    /// Entity ids of the player's own figure and the merchant, noted before they are shown, so that
    /// RemoveAll can also address figures that are still loading.
    /// </summary>
    private readonly List<int> m_RoleEntityIds = [];
    /// <summary>
    /// From user id to entity id, filled as soon as a visit is accepted. An entry here marks the
    /// visitor as present, even before the figure exists.
    /// </summary>
    private readonly Dictionary<int, int> m_FriendsRoleEntityIdDicts = [];
    /// <summary>
    /// From user id to figure, filled by OnShow; a visitor can therefore be in the dictionary above
    /// and not yet in this one.
    /// </summary>
    private readonly Dictionary<int, PlayerRoleEntity> m_FriendsRoleEntityDicts = [];

    // The clothes and movements of visitors whose figures aren't visible yet.
    private readonly Dictionary<int, List<int>> m_FriendsRoleSkinDicts = [];
    /// <summary>
    /// Holds one move for each visitor, the newest by MoveTime, until TryMoveFriendPos hands it to
    /// the figure and removes it.
    /// </summary>
    private readonly Dictionary<int, ACTION_CHANGE_DATA> m_FriendsRoleMoveDataDicts = [];

    // Where the player has arrived on this map.
    private Vector2 m_Arrival;

    /// <summary>Finds the id of the friend whose map is visited. The feature for friends sets it.</summary>
    public static Func<int> GetVisitedFriend { get; set; } = static () => 0;

    /// <summary>Finds the merchant's trade. The feature for trading sets it.</summary>
    public static Func<IMerchantTrade?> GetTrade { get; set; } = static () => null;

    /// <summary>The player's own figure; null while it isn't visible.</summary>
    public PlayerRoleEntity? PlayerRole { get; private set; }
    /// <summary>
    /// Set when the merchant is shown and reset only by ClearRoles, so its users also check
    /// Available before they touch it.
    /// </summary>
    public NPCRoleEntity? MerchantRole { get; private set; }

    // Some maps have no land at the usual place, so a random one is taken there.
    private static Vector2 SpawnPos
    {
        // Can give a different random place at each reading; whoever needs the same place twice
        // must keep the result.
        get
        {
            var (x, y) = GameUtility.GetCoordByTilePos(m_SpawnPos);
            return TileMgr.Instance.GetTile(x, y) != null ? m_SpawnPos : TileMgr.Instance.GetRandomWalkablePos().ToVector2();
        }
    }

    /// <summary>
    /// Decides both whether the player's figure is shown and whether a departure is reported, so
    /// that the two stay paired.
    /// </summary>
    private static bool HasPlayerFigures => MapMgr.Instance.MapDef?.MapType is MapType.Merge or MapType.Mock;

    // The place of the player's figure. Before it is visible, that is the place at which it arrives.
    private ACTION_CHANGE_INFO OwnCoord =>
        CoordOf(PlayerRole is { Available: true } role ? role.Node.LocalPosition.ToVector2() : m_Arrival);

    /// <summary>The figure of another player on this map; null while it isn't visible.</summary>
    public PlayerRoleEntity? Visitor(int userId) => m_FriendsRoleEntityDicts.GetValueOrDefault(userId);

    public override void Init()
    {
        base.Init();
        Scope.Handle<S_FRIEND_PROTAGONIST_VISIT_PUSH>(OnFRIEND_PROTAGONIST_VISIT_PUSH);
        Scope.Handle<S_FRIEND_PROTAGONIST_LEAVE_PUSH>(OnFRIEND_PROTAGONIST_LEAVE_PUSH);
        Scope.Handle<S_FRIEND_PROTAGONIST_DRESS_CHANGE_PUSH>(OnFRIEND_PROTAGONIST_DRESS_CHANGE_PUSH);
        Scope.Handle<S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH>(OnFRIEND_PROTAGONIST_ACTION_CHANGE_PUSH);
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => RejoinMap());
        Scope.Subscribe<PlayerRoleDressUpdateEventArgs>(_ => UpdatePlayerRoleSkin());
        Scope.Subscribe<PlayerRoleTalkUpdateEventArgs>(_ => TryUpdatePlayerRoleUIEntity());
    }

    /// <summary>
    /// Reports the departure and forgets the figures, but unlike RemoveAll doesn't hide them.
    /// </summary>
    public override void Dispose()
    {
        LeaveMapRoleDataRemove();
        base.Dispose();
        ClearRoles();
    }

    /// <summary>Shows the figures when the whole map is loaded.</summary>
    public void LoadMapCompleteRoleInit()
    {
        // When a map is loaded again, they are still there.
        if (PlayerRole is { Available: true })
        {
            return;
        }

        if (HasPlayerFigures)
        {
            PlayerRoleInit();
        }

        if (MapMgr.Instance.MapDef?.MapType == MapType.Merge)
        {
            MerchantRoleInit();
        }
    }

    public void PlayerRoleInit()
    {
        // Must be set before the messages below: the figure isn't visible yet, so OwnCoord falls
        // back on this place. Keeping it also makes the reported place and that of the figure
        // agree, even if SpawnPos was random.
        m_Arrival = SpawnPos;
        if (MapMgr.Instance.isFriendMap)
        {
            NotifyFRIEND_PROTAGONIST_VISIT(GetVisitedFriend());
        }
        else
        {
            UserDataManager.Instance.NotifyGET_USER_PROTAGONIST_EVENT_INFO();
            NotifyFRIEND_PROTAGONIST_ONLINE();
        }

        int id = GameEntry.Entity.GenerateSerialId();
        m_RoleEntityIds.Add(id);
        GameEntry.Entity.ShowEntity<PlayerRoleEntity>(
            EntityTemplates.Avatar,
            c_Group,
            c_Priority,
            new PlayerRoleEntityData(id, GameUtility.GetPosZUpdate(m_Arrival))
            {
                IsUserSelf = true,
                OnShow = role =>
                {
                    PlayerRole = role;
                    // The figure is stored on any map, but its button is requested only on the
                    // player's own.
                    if (MapMgr.Instance.IsInSelfMap)
                    {
                        role.TryShowUIEntity();
                    }
                },
            }
        );
    }

    public void MerchantRoleInit()
    {
        // Without a trade, as with the default GetTrade, or while the trade doesn't want the
        // merchant seen, nothing is loaded.
        if (GetTrade() is not { isShowSocialTradeNPC: true })
        {
            return;
        }

        int id = GameEntry.Entity.GenerateSerialId();
        m_RoleEntityIds.Add(id);
        GameEntry.Entity.ShowEntity<NPCRoleEntity>(
            EntityTemplates.Merchant,
            c_Group,
            c_Priority,
            new NPCRoleEntityData(id, MapMgr.Instance.GetEntrancePos(GameFunctionType.SocialTrade))
            {
                OnShow = role =>
                {
                    MerchantRole = role;
                    role.TryShowUIEntity();
                },
            }
        );
    }

    /// <summary>Removes all figures, because the map is left.</summary>
    public void RemoveAll()
    {
        // The farewell goes first and ClearRoles last, because the loop between them still needs
        // the ids that ClearRoles deletes.
        LeaveMapRoleDataRemove();
        // Works on a copy, so that changes to the collections while figures are being hidden can't
        // disturb the loop.
        foreach (int id in m_RoleEntityIds.Concat(m_FriendsRoleEntityIdDicts.Values).ToArray())
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        ClearRoles();
    }

    /// <summary>
    /// Chooses the message by the map that MapMgr holds now, so it must run before MapMgr changes
    /// to the next map: a guest leaves, while a player on another map goes offline.
    /// </summary>
    public void LeaveMapRoleDataRemove()
    {
        if (!HasPlayerFigures)
        {
            return;
        }

        if (MapMgr.Instance.isFriendMap)
        {
            NotifyFRIEND_PROTAGONIST_LEAVE();
        }
        else
        {
            NotifyFRIEND_PROTAGONIST_OFFLINE();
        }
    }

    public void NotifyFRIEND_PROTAGONIST_ONLINE() =>
        GameEntry.WebSocket.SendAsync(new C_FRIEND_PROTAGONIST_ONLINE { Coord = OwnCoord, MapId = MapMgr.Instance.MapId });

    public void NotifyFRIEND_PROTAGONIST_VISIT(int friendUserId) =>
        GameEntry.WebSocket.SendAsync(
            new C_FRIEND_PROTAGONIST_VISIT
            {
                FriendUserId = friendUserId,
                Coord = OwnCoord,
                MapId = MapMgr.Instance.MapId,
            }
        );

    public void NotifyFRIEND_PROTAGONIST_LEAVE() => GameEntry.WebSocket.SendAsync(new C_FRIEND_PROTAGONIST_LEAVE());

    public void NotifyFRIEND_PROTAGONIST_OFFLINE() => GameEntry.WebSocket.SendAsync(new C_FRIEND_PROTAGONIST_OFFLINE());

    /// <summary>
    /// MoveTime comes from this client's clock. Receivers compare it in
    /// OnFRIEND_PROTAGONIST_ACTION_CHANGE_PUSH to tell a newer move from an older one.
    /// </summary>
    public void NotifyFRIEND_PROTAGONIST_ACTION_CHANGE(Vector3 before, Vector3 after, int moveType) =>
        GameEntry.WebSocket.SendAsync(
            new C_FRIEND_PROTAGONIST_ACTION_CHANGE
            {
                BeforeCoord = CoordOf(before.ToVector2()),
                AfterCoord = CoordOf(after.ToVector2()),
                MoveTime = (int)TimeUtility.GetClientEpochTimestamp(),
                MoveType = moveType,
            }
        );

    /// <summary>Lets a visitor do what was reported while its figure was loading.</summary>
    public void TryMoveFriendPos(int friendId)
    {
        // The figure is looked up first: if it is missing, Remove isn't reached and the move goes
        // on waiting. Once handed over, it is gone and can't be carried out twice.
        if (m_FriendsRoleEntityDicts.TryGetValue(friendId, out var role) && m_FriendsRoleMoveDataDicts.Remove(friendId, out var move))
        {
            role.MovePos(move);
        }
    }

    public void TryChangeFriendSkin(int friendId)
    {
        // Called both when clothes arrive and when the figure is shown, so whichever comes second
        // dresses it. As with moves, the clothes stay stored while there is no figure.
        if (m_FriendsRoleEntityDicts.TryGetValue(friendId, out var role) && m_FriendsRoleSkinDicts.Remove(friendId, out var clothes))
        {
            role.UpdateSkin(clothes);
        }
    }

    /// <summary>Dresses a player's figure in a form.</summary>
    /// <param name="partIdList">The ids of the clothes. Unknown ones are ignored.</param>
    /// <param name="isHaveBase">Whether basic clothes are shown where no others cover them.</param>
    public void UpdateUIPlayerRole(UIEntityItem role, IReadOnlyCollection<int>? partIdList, bool isHaveBase) =>
        role.Figure?.Skin = AvatarBody.SkinOf(partIdList ?? [], isHaveBase);

    public void UpdatePlayerRoleSkin()
    {
        if (PlayerRole is { Available: true })
        {
            PlayerRole.UpdateSkin();
        }
    }

    /// <summary>Updates the button over the player's figure, because a story may have begun or ended.</summary>
    public void TryUpdatePlayerRoleUIEntity()
    {
        if (MapMgr.Instance.IsInSelfMap && PlayerRole is { Available: true })
        {
            PlayerRole.TryShowUIEntity();
        }
    }

    /// <summary>
    /// Hiding only deactivates an existing merchant, so showing it again needs no loading. If there
    /// is none, true tries to load one, still subject to the check of the trade in
    /// MerchantRoleInit.
    /// </summary>
    public void SetNpcActive(bool b)
    {
        if (MerchantRole is { Available: true })
        {
            MerchantRole.Node.ActiveSelf = b;
        }
        else if (b)
        {
            MerchantRoleInit();
        }
    }

    public void MoveNpc()
    {
        if (MerchantRole is { Available: true })
        {
            MerchantRole.MoveToStartPos();
        }
    }

    public void MoveNpcToSpawnPos() => MoveNpc();

    private static ACTION_CHANGE_INFO CoordOf(Vector2 place) => new() { X = place.X, Y = place.Y };

    private static bool IsSelf(int userId) => userId == UserDataManager.Instance.GetUserId();

    // After a reconnection the figure is reported again, and visitors are removed, because they may have left.
    private void RejoinMap()
    {
        // Before the figure is visible there is nothing to report again; PlayerRoleInit sends the
        // arrival itself.
        if (PlayerRole == null)
        {
            return;
        }

        foreach (int id in m_FriendsRoleEntityIdDicts.Values.ToArray())
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        // Without this, later visit pushes for the same players would be taken for duplicates and
        // ignored, and their figures would stay away.
        m_FriendsRoleEntityIdDicts.Clear();
        m_FriendsRoleEntityDicts.Clear();
        if (MapMgr.Instance.isFriendMap)
        {
            NotifyFRIEND_PROTAGONIST_VISIT(GetVisitedFriend());
        }
        else
        {
            NotifyFRIEND_PROTAGONIST_ONLINE();
        }
    }

    /// <summary>
    /// Only forgets. Figures that should vanish must be hidden before this, as their ids are lost
    /// here.
    /// </summary>
    private void ClearRoles()
    {
        PlayerRole = null;
        MerchantRole = null;
        m_RoleEntityIds.Clear();
        m_FriendsRoleEntityIdDicts.Clear();
        m_FriendsRoleEntityDicts.Clear();
        m_FriendsRoleSkinDicts.Clear();
        m_FriendsRoleMoveDataDicts.Clear();
    }

    private void OnFRIEND_PROTAGONIST_VISIT_PUSH(S_FRIEND_PROTAGONIST_VISIT_PUSH push)
    {
        int friend = push.FriendUserId;
        // On a friend's map the visit must be to that friend, and on the player's own map to the
        // player. On other maps this test lets the push through, and the map id below decides.
        bool isForOtherMap = MapMgr.Instance.isFriendMap
            ? push.DestinationUserId != GetVisitedFriend()
            : MapMgr.Instance.IsInSelfMap && !IsSelf(push.DestinationUserId);
        if (isForOtherMap)
        {
            Log.Error($"{friend}忽略错误推送");
            return;
        }

        // The player's own visit and repeated pushes are dropped. The id is entered before loading
        // starts, so a second push is recognised even while the figure is still loading.
        if (push.MapId != MapMgr.Instance.MapId || IsSelf(friend) || m_FriendsRoleEntityIdDicts.ContainsKey(friend))
        {
            return;
        }

        int id = GameEntry.Entity.GenerateSerialId();
        m_FriendsRoleEntityIdDicts.Add(friend, id);
        var place = push.Coord is { } coord ? new Vector2(coord.X, coord.Y) : SpawnPos;
        GameEntry.Entity.ShowEntity<PlayerRoleEntity>(
            EntityTemplates.Avatar,
            c_Group,
            c_Priority,
            new PlayerRoleEntityData(id, GameUtility.GetPosZUpdate(place))
            {
                SkinList = [.. push.DressIds.Select(static dress => (int)dress)],
                OnShow = role =>
                {
                    // Has to come first, because both calls below look for the figure in this
                    // dictionary. They deliver what arrived during loading, and the newer clothes
                    // then replace those in SkinList.
                    m_FriendsRoleEntityDicts[friend] = role;
                    TryMoveFriendPos(friend);
                    TryChangeFriendSkin(friend);
                },
            }
        );
    }

    private void OnFRIEND_PROTAGONIST_LEAVE_PUSH(S_FRIEND_PROTAGONIST_LEAVE_PUSH push)
    {
        if (IsSelf(push.FriendUserId))
        {
            return;
        }

        // Goes by entity id and not by figure, so a visitor who leaves while still loading is
        // found too.
        if (!m_FriendsRoleEntityIdDicts.Remove(push.FriendUserId, out int id))
        {
            Log.Error("OnFRIEND_PROTAGONIST_LEAVE_PUSH Error");
            return;
        }

        m_FriendsRoleEntityDicts.Remove(push.FriendUserId);
        GameEntry.Entity.TryHideEntity(id);
    }

    private void OnFRIEND_PROTAGONIST_DRESS_CHANGE_PUSH(S_FRIEND_PROTAGONIST_DRESS_CHANGE_PUSH push)
    {
        if (!IsSelf(push.HouseOwnerUserId))
        {
            // Replaces clothes that are still waiting, so that only the last set is put on. If the
            // figure is already there, the call below uses them up at once.
            m_FriendsRoleSkinDicts[push.HouseOwnerUserId] = [.. push.DressChangeIds.Select(static dress => (int)dress)];
            TryChangeFriendSkin(push.HouseOwnerUserId);
        }
    }

    private void OnFRIEND_PROTAGONIST_ACTION_CHANGE_PUSH(S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH push)
    {
        if (push.MapId != MapMgr.Instance.MapId || push.ActionChangeData is not { } move || IsSelf(move.UserId))
        {
            return;
        }

        // Pushes may arrive out of order. If a move with time 120 is waiting, one with 100 or 120
        // is dropped and one with 130 replaces it. A move already handed over is no longer stored
        // and isn't compared.
        if (!m_FriendsRoleMoveDataDicts.TryGetValue(move.UserId, out var stored) || stored.MoveTime < move.MoveTime)
        {
            m_FriendsRoleMoveDataDicts[move.UserId] = move;
        }

        TryMoveFriendPos(move.UserId);
    }
}
