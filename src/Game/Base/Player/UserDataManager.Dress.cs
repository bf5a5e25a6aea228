/*
 * Tracks which clothes the player's figure owns, wears and hasn't looked at, and lights red dots
 * for the unseen ones. InitDress rebuilds this state from the server's message, and AddUserDress
 * adds single pieces later without touching the dots, which change when UpdateRedTip runs. A
 * change of outfit goes to the server first, and the worn pieces and their suit are then set from
 * its reply. Pieces are keyed by a type number that starts at 1, and the configuration links each
 * piece to its suit and type.
 */
using CommonMap;
using GameExpand;
using User;

namespace Vantry.Game;

// The clothes of the player's figure.
public partial class UserDataManager
{
    /// <summary>
    /// Root of the red dot paths, which SetRedDot puts before the paths of the figure's pieces and
    /// of the elves' dresses alike.
    /// </summary>
    private const string c_DressRedDot = nameof(GameFunctionType.RoleDress);

    /// <summary>The suit of a new player, and its pieces.</summary>
    public int UserInitWholeId { get; private set; }
    /// <summary>
    /// When the suit is configured, this is the configuration's own dictionary and not a copy, so
    /// it is exposed as read-only.
    /// </summary>
    public IReadOnlyDictionary<int, int> UserInitPartTypeIdDicts { get; private set; } = new Dictionary<int, int>();

    /// <summary>The suit that the worn pieces form; 0 if they don't form one.</summary>
    public int UserCurrentWholeId { get; private set; }

    /// <summary>The pieces that the player's figure wears, by type.</summary>
    public Dictionary<int, int> UserCurrentPartTypeIdDicts { get; } = [];

    /// <summary>The types of pieces that the player has of each suit.</summary>
    public Dictionary<int, List<int>> UserCurrentUnLockWholeIds { get; } = [];

    /// <summary>The pieces that the player has of each type.</summary>
    public Dictionary<int, List<int>> UserCurrentHavePartTypeDicts { get; } = [];

    /// <summary>The pieces that the player hasn't looked at.</summary>
    public List<int> UserRoleDressRedDotByPartIds { get; } = [];

    /// <summary>The player's dresses for each chain of elves.</summary>
    public Dictionary<int, List<int>> DicChainInfo { get; } = [];

    /// <summary>The dress that each elf wears, by the elf's id.</summary>
    public Dictionary<string, int> DicInfo { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;
    /// <summary>
    /// Maps a suit to its pieces: suit id, then type, then piece id.
    /// </summary>
    private static Dictionary<int, Dictionary<int, int>> Suits => ConfigDataManager.Instance.RoleDressConfigDic;
    private static bool IsDressOpen => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.RoleDress);

    /// <param name="faceId">The piece of each type, if any.</param>
    /// <param name="completeAction">Called when the figure wears the pieces.</param>
    public void NotifyUSER_PROTAGONIST_SET_DRESS(
        int faceId,
        int hairId,
        int clothesId,
        int shoesId,
        int hairDecorationId,
        int handheldId,
        Action completeAction
    ) =>
        Scope.Ask(
            new C_USER_PROTAGONIST_SET_DRESS
            {
                FaceId = Math.Max(0, faceId),
                HairstyleId = Math.Max(0, hairId),
                ClothingId = Math.Max(0, clothesId),
                ShoeId = Math.Max(0, shoesId),
                HairDecorationId = Math.Max(0, hairDecorationId),
                HandheldObjectId = Math.Max(0, handheldId),
            },
            (S_USER_PROTAGONIST_SET_DRESS reply) => OnUSER_PROTAGONIST_SET_DRESS(reply, completeAction)
        );

    /// <summary>Marks a piece as seen.</summary>
    /// <param name="IsBool">Whether the piece is new; otherwise nothing is sent.</param>
    public void NotifyUSER_PROTAGONIST_SET_DRESS_READ(int partId, bool IsBool)
    {
        if (!IsBool || UserRoleDressRedDotByPartIds.Contains(partId))
        {
            // The piece leaves the list before the server answers. The dots change only when the
            // reply arrives, and SendSeen puts the piece back if the server still reports it as
            // unread.
            UserRoleDressRedDotByPartIds.Remove(partId);
            SendSeen(partId);
        }
    }

    public bool IsCurrentUsePartById(int partId) => UserCurrentPartTypeIdDicts.ContainsValue(partId);

    /// <summary>The suit that these pieces form, if they include all that the player has of it; 0 for none.</summary>
    /// <param name="userCurrentPartTypeIdDicts">The pieces by type; -1 for the one that is worn now.</param>
    public int GetCurrentWholeIdByCurrentPartTypeIdDicts(IReadOnlyDictionary<int, int> userCurrentPartTypeIdDicts)
    {
        Dictionary<int, int> pieces = [];
        // Every type gets an entry, with 0 for an empty slot, because the check below must also
        // notice types that are missing.
        for (int type = 1; type <= DressRules.TypeCount; type++)
        {
            int id = userCurrentPartTypeIdDicts.GetValueOrDefault(type);
            pieces[type] = id == -1 ? UserCurrentPartTypeIdDicts.GetValueOrDefault(type) : id;
        }

        // Ids without a configuration row give null, which OfType drops, so empty slots don't
        // count as a suit of their own.
        int[] suits =
        [
            .. pieces.Values.Select(Tables.DTClothItem.GetOrDefault).OfType<DRClothItem>().Select(static row => row.SuitID).Distinct(),
        ];
        // The filled types must match the owned types of the single suit exactly. If the player
        // owns types 1, 2 and 3 of suit 7, wearing those three gives 7; leaving type 3 empty gives
        // 0, and so does adding a piece of another suit.
        bool isWhole =
            suits.Length == 1
            && UserCurrentUnLockWholeIds.TryGetValue(suits[0], out var owned)
            && pieces.All(piece => owned.Contains(piece.Key) == piece.Value > 0);
        return isWhole ? suits[0] : 0;
    }

    /// <summary>Adds a piece that the player has received.</summary>
    public void AddUserDress(DRESS_INFO dress)
    {
        // A piece that the configuration doesn't know has no suit or type to file it under, so it
        // is ignored.
        if (Tables.DTClothItem.GetOrDefault(dress.ItemId) is not { } row)
        {
            return;
        }

        AddOnce(UserCurrentUnLockWholeIds, row.SuitID, row.ClothType);
        AddOnce(UserCurrentHavePartTypeDicts, row.ClothType, row.ItemID);
        // A received piece is expected to be unread. One that is already read is logged and stays
        // owned, but isn't listed as unseen.
        if (dress.IsRead == 0)
        {
            UserRoleDressRedDotByPartIds.Add(row.ItemID);
        }
        else
        {
            Log.Error($"新增用户服饰装扮时-应该是未读--Id:{dress.ItemId}");
        }

        // Only logged: the worn pieces stay as they are, since they follow the reply to a change
        // of outfit.
        if (dress.Status == 1)
        {
            Log.Error($"新增用户服饰装扮时-应该是未使用--Id:{dress.ItemId}");
        }
    }

    /// <summary>Updates the red dots of clothes that the player hasn't looked at.</summary>
    public void UpdateRedTip()
    {
        // No dots are set while the feature is locked, so this has to run again once it is
        // unlocked.
        if (!IsDressOpen)
        {
            return;
        }

        GameEntry.RedDot.GetOrAddNode(c_DressRedDot);
        foreach (var (suit, types) in UserCurrentUnLockWholeIds)
        {
            // A piece has two dots, one under its suit and one under its type. An unseen piece 302
            // of suit 3 and type 2 lights RoleDress.Whole.3.302 here and RoleDress.Part.2.302
            // below. Both read the same list, so they agree.
            foreach (int type in types)
            {
                // A suit or type that isn't configured gives 0 and is skipped.
                int part = Suits.GetValueOrDefault(suit, []).GetValueOrDefault(type);
                if (part != 0)
                {
                    SetRedDot($"Whole.{suit}.{part}", UserRoleDressRedDotByPartIds.Contains(part));
                }
            }
        }

        foreach (var (type, parts) in UserCurrentHavePartTypeDicts)
        {
            parts.ForEach(part => SetRedDot($"Part.{type}.{part}", UserRoleDressRedDotByPartIds.Contains(part)));
        }
    }

    private static void SetRedDot(string path, bool isLit) =>
        GameEntry.RedDot.GetOrAddNode($"{c_DressRedDot}.{path}").ChangeValue(isLit ? 1 : 0);

    /// <summary>
    /// Creates the list at the first value for a key and ignores repeated values, so the lists keep
    /// the order of arrival.
    /// </summary>
    private static void AddOnce(Dictionary<int, List<int>> lists, int key, int value)
    {
        if (!lists.TryGetValue(key, out var list))
        {
            list = [];
            lists.Add(key, list);
        }

        if (!list.Contains(value))
        {
            list.Add(value);
        }
    }

    private void InitDress(S_INIT_USER_INFO message)
    {
        UserInitWholeId = message.DressInitialSetSuitId;
        UserInitPartTypeIdDicts = Suits.GetValueOrDefault(UserInitWholeId, []);
        if (UserInitPartTypeIdDicts.Count == 0)
        {
            Log.Error($"获取初始套装配件失败--套装Id：{UserInitWholeId}");
        }

        // The collections are emptied and refilled rather than replaced, so code that holds a
        // reference to one sees the new content.
        UserCurrentPartTypeIdDicts.Clear();
        UserCurrentUnLockWholeIds.Clear();
        UserCurrentHavePartTypeDicts.Clear();
        UserRoleDressRedDotByPartIds.Clear();
        foreach (var dress in message.DressInfo)
        {
            if (Tables.DTClothItem.GetOrDefault(dress.ItemId) is not { } row)
            {
                Log.Error($"本地配置表不包含该配件--Id:{dress.ItemId}");
                continue;
            }

            // The collections are keyed by type, so a piece whose type is disputed is left out
            // entirely, even if it is worn.
            if (row.ClothType != dress.ClothType)
            {
                Log.Error($"本地配置表和服务器配置表所属类型不一致,配件--Id:{dress.ItemId}");
                continue;
            }

            if (dress.IsRead == 0)
            {
                UserRoleDressRedDotByPartIds.Add(row.ItemID);
            }

            if (dress.Status == 1)
            {
                // If two pieces of one type are marked as worn, the later one wins.
                UserCurrentPartTypeIdDicts[row.ClothType] = row.ItemID;
            }

            AddOnce(UserCurrentUnLockWholeIds, row.SuitID, row.ClothType);
            AddOnce(UserCurrentHavePartTypeDicts, row.ClothType, row.ItemID);
        }

        // The direct lookup relies on the loop above, which lets only configured pieces through.
        int[] suits = [.. UserCurrentPartTypeIdDicts.Values.Select(static part => Tables.DTClothItem[part].SuitID).Distinct()];
        // Here the worn pieces are counted against the configured size of the suit, not against
        // what the player owns. With four of five pieces worn the result is 0, as it is with
        // pieces of two suits.
        UserCurrentWholeId = suits is [var suit] && UserCurrentPartTypeIdDicts.Count >= Suits[suit].Count ? suit : 0;
        UpdateRedTip();
    }

    private void OnUSER_PROTAGONIST_SET_DRESS(S_USER_PROTAGONIST_SET_DRESS reply, Action completeAction)
    {
        UserCurrentPartTypeIdDicts.Clear();
        // The position sets the type: index 0, the face, is type 1, and index 3, the shoes, is
        // type 4. The order must therefore match the type numbers in the configuration.
        int[] parts = [reply.FaceId, reply.HairstyleId, reply.ClothingId, reply.ShoeId, reply.HairDecorationId, reply.HandheldObjectId];
        for (int i = 0; i < parts.Length; i++)
        {
            // An empty slot gets no entry at all, so the dictionary holds only pieces that are
            // really worn.
            if (parts[i] > 0)
            {
                UserCurrentPartTypeIdDicts[i + 1] = parts[i];
            }
        }

        // The suit is worked out before the callback and the event, so that both find the new
        // pieces and the new suit.
        UserCurrentWholeId = GetCurrentWholeIdByCurrentPartTypeIdDicts(UserCurrentPartTypeIdDicts);
        completeAction();
        GameEntry.Event.Fire(this, PlayerRoleDressUpdateEventArgs.Create());
    }

    /// <summary>
    /// Also used for the elves' dresses. The server's reply decides whether the id stays in the
    /// unseen list, whatever the caller has already removed.
    /// </summary>
    private void SendSeen(int dressId) =>
        Scope.Ask(
            new C_USER_PROTAGONIST_SET_DRESS_READ { DressId = dressId },
            (S_USER_PROTAGONIST_SET_DRESS_READ reply) =>
            {
                if (reply.IsRead == 1)
                {
                    UserRoleDressRedDotByPartIds.Remove(reply.DressId);
                }
                else if (!UserRoleDressRedDotByPartIds.Contains(reply.DressId))
                {
                    UserRoleDressRedDotByPartIds.Add(reply.DressId);
                }

                UpdateRedTip();
            }
        );
}
