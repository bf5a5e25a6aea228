/*
 * Manages the heads, frames and titles that the player owns and wears, and the red dot of the
 * profile. Owned items of all three types share one dictionary in Data, keyed by config id, while
 * a separate id per type holds what is worn. InitPersonalities fills both from the server's data;
 * later changes of what is worn go through ChangePersonality, which tells listeners what was taken
 * off and put on. Each item carries its own flag for being new, and IsShowRedTip caches the
 * combined result until RefreshRedTip recomputes it. What has been seen is stored on the device
 * and read again at the next initialization.
 */
using CommonMap;
using User;

namespace Vantry.Game;

/// <summary>What this device stores about the red dots in the profile.</summary>
public sealed class UserDataRedTipInfo
{
    /// <summary>The heads, frames and titles that the player has seen, with the value false.</summary>
    public Dictionary<int, bool> UserPersonalityDic { get; set; } = [];
    /// <summary>
    /// Starts as true, so a device without stored data still shows the hint;
    /// ConsumeElfDisplayRedPoint turns it off.
    /// </summary>
    public bool ElfDisplayRedPoint { get; set; } = true;
}

// Heads, frames and titles: what the player owns and wears, and what is new.
public partial class UserDataManager
{
    /// <summary>Whether the profile has something new.</summary>
    public bool IsShowRedTip { get; private set; }

    // Whether the player hasn't seen yet that the profile can show elves.
    private static bool IsElfDisplayNew => SettingManager.UserDataRedTipInfo?.ElfDisplayRedPoint ?? true;

    /// <summary>The head, frame and title that the player wears. If none was chosen, it is the first one without an expiration.</summary>
    public int GetHeadId() => Data.headId = ChosenOrDefault(Data.headId, UserPersonalityType.Head);

    /// <summary>
    /// Reading also writes: the fallback is stored in Data as if it had been chosen. If there is no
    /// fallback, -1 is stored, which still counts as not chosen, so the next read searches again.
    /// </summary>
    public int GetHeadFrameId() => Data.headFrameId = ChosenOrDefault(Data.headFrameId, UserPersonalityType.HeadFrame);

    public int GetEpithetId() => Data.epithetId = ChosenOrDefault(Data.epithetId, UserPersonalityType.Epithet);

    /// <summary>
    /// Changes only the local state and fires the events. To have the server change it, use
    /// C_UPDATE_PERSONALITY, whose reply ends up here.
    /// </summary>
    public void SetHeadId(int configId) => ChangePersonality(UserPersonalityType.Head, configId);

    public void SetHeadFrameId(int configId) => ChangePersonality(UserPersonalityType.HeadFrame, configId);

    public void SetEpithetId(int configId) => ChangePersonality(UserPersonalityType.Epithet, configId);

    /// <summary>The first one of a type that never expires; -1 if there is none.</summary>
    public int GetDefaultPersonalityTypeId(UserPersonalityType type) =>
        OfType(type).FirstOrDefault(static info => info.ExpirationTime == 0)?.ConfigId ?? -1;

    public void UnlockedUserPersonality(UserPersonalityType personalityType, int configId, int expirationTime)
    {
        // An item that is already owned is replaced, so receiving it again updates its expiration
        // time and marks it as new, unless it is a default item.
        Data.unlockedUserPersonalityInfos[configId] = new UserPersonalityInfo(configId, personalityType, expirationTime)
        {
            IsNew = !IsDefault(configId),
        };
        // The flag is set directly, so RefreshRedTip only has to announce it and can skip the
        // search.
        IsShowRedTip = true;
        RefreshRedTip(false);
    }

    public List<int> GetUnlockedUserPersonalityConfigIds(UserPersonalityType personalityType) =>
        [.. OfType(personalityType).Select(static info => info.ConfigId)];

    public UserPersonalityInfo? GetUnlockedUserPersonalityInfo(int configId) =>
        Data.unlockedUserPersonalityInfos.GetValueOrDefault(configId);

    public bool GetUnlockedUserPersonalityIsNew(UserPersonalityType personalityType) =>
        OfType(personalityType).Any(static info => info.IsNew);

    /// <summary>Marks something as seen.</summary>
    public void SetUnlockedUserPersonalityOld(int configId)
    {
        var info = GetUnlockedUserPersonalityInfo(configId);
        // Stops only for an item that is owned and already seen. An id that isn't owned passes
        // with an empty list: nothing is marked, but the red dot is recomputed and the seen items
        // are stored.
        if (info is not { IsNew: false })
        {
            MarkSeen(info == null ? [] : [info]);
        }
    }

    /// <summary>Marks everything of a type as seen.</summary>
    public void SetUnlockedUserPersonalityOld(UserPersonalityType personalityType)
    {
        // Avoids writing to the device and firing an event when nothing of this type is new.
        if (GetUnlockedUserPersonalityIsNew(personalityType))
        {
            MarkSeen(OfType(personalityType));
        }
    }

    public void CheckUserPersonalityExpiration()
    {
        // The copy is needed because the loop body removes entries from the dictionary that the
        // query reads.
        foreach (var info in Data.unlockedUserPersonalityInfos.Values.Where(static info => info.IsExpired).ToArray())
        {
            UserPersonalityExpiration(info.ConfigId);
        }
    }

    /// <summary>Removes something that has expired. If the player wears it, the first one without an expiration replaces it.</summary>
    public void UserPersonalityExpiration(int configId)
    {
        if (GetUnlockedUserPersonalityInfo(configId) is not { } info)
        {
            Log.Error($"无法过期用户个性(头像、头像框、 称号) {configId} ，因为未拥有");
            return;
        }

        // An item that is still valid is left alone, so a call that comes too early changes
        // nothing.
        if (!info.IsExpired)
        {
            return;
        }

        // An item that isn't worn only needs the event. For a worn one, ChangePersonality fires
        // that event itself, along with the one for the replacement.
        if (configId != GetPersonalityId(info.PersonalityType))
        {
            GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(info.PersonalityType, configId, isEquip: false));
        }
        else
        {
            int defaultId = GetDefaultPersonalityTypeId(info.PersonalityType);
            if (defaultId > 0)
            {
                ChangePersonality(info.PersonalityType, defaultId);
            }
        }

        // Removed only after the events, so listeners can still look up the expired item while
        // they handle them.
        Data.unlockedUserPersonalityInfos.Remove(configId);
        // The removed item may have been the last new one, so the red dot has to be worked out
        // again.
        RefreshRedTip(true);
    }

    /// <param name="isRedetect">Whether to look again for something new.</param>
    public void RefreshRedTip(bool isRedetect)
    {
        if (isRedetect)
        {
            // One new item is enough. The elf hint counts only once the Illustrated feature meets
            // its unlock condition; until then it can't light the dot on its own.
            IsShowRedTip =
                Data.unlockedUserPersonalityInfos.Values.Any(static info => info.IsNew)
                || IsElfDisplayNew && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Illustrated);
        }

        // Fired even if the value hasn't changed.
        GameEntry.Event.Fire(this, UserDataRedTipUpdateEventArgs.Create(IsShowRedTip));
    }

    /// <summary>
    /// Replaces the whole stored object, so the elf hint must be carried over; otherwise its
    /// default of true would bring back a hint that was already consumed.
    /// </summary>
    public void SaveRedTipData() =>
        SettingManager.UserDataRedTipInfo = new UserDataRedTipInfo
        {
            UserPersonalityDic = Data
                .unlockedUserPersonalityInfos.Values.Where(static info => !info.IsNew)
                .ToDictionary(static info => info.ConfigId, static _ => false),
            ElfDisplayRedPoint = IsElfDisplayNew,
        };

    /// <summary>Returns true once, if the player hasn't seen yet that the profile can show elves.</summary>
    public bool ConsumeElfDisplayRedPoint()
    {
        // Without stored data a fresh object stands in, whose hint is still on, so the first call
        // on such a device returns true.
        var info = SettingManager.UserDataRedTipInfo ?? new UserDataRedTipInfo();
        if (!info.ElfDisplayRedPoint)
        {
            return false;
        }

        info.ElfDisplayRedPoint = false;
        // Storage doesn't know a fresh object until it is assigned. IsShowRedTip isn't recomputed
        // here; that takes RefreshRedTip(true).
        SettingManager.UserDataRedTipInfo = info;
        return true;
    }

    public void C_UPDATE_PERSONALITY(int headId, int headFrameId, int epithetId) =>
        Scope.Ask(
            new C_UPDATE_PERSONALITY
            {
                HeadId = headId,
                HeadFrameId = headFrameId,
                EpithetId = epithetId,
            },
            (S_UPDATE_PERSONALITY reply) =>
            {
                // The ids come from the reply, not from the request, so the server has the last
                // word.
                SetHeadId(reply.HeadId);
                SetHeadFrameId(reply.HeadFrameId);
                SetEpithetId(reply.EpithetId);
            }
        );

    /// <summary>
    /// Evaluated only when it is enumerated, against the dictionary as it is then. Copy the result
    /// before adding or removing items in a loop over it.
    /// </summary>
    private static IEnumerable<UserPersonalityInfo> OfType(UserPersonalityType type) =>
        Data.unlockedUserPersonalityInfos.Values.Where(info => info.PersonalityType == type);

    private int ChosenOrDefault(int id, UserPersonalityType type) => id > 0 ? id : GetDefaultPersonalityTypeId(type);

    /// <summary>What the player wears of a type.</summary>
    public int GetPersonalityId(UserPersonalityType type) =>
        type switch
        {
            UserPersonalityType.Head => GetHeadId(),
            UserPersonalityType.HeadFrame => GetHeadFrameId(),
            UserPersonalityType.Epithet => GetEpithetId(),
            _ => 0,
        };

    /// <summary>
    /// The order matters: the first event needs the old id, so it is fired before the change, and
    /// the second comes after it, so listeners already read the new one. Going from head 101 to 105
    /// reports 101 as taken off, then 105 as put on.
    /// </summary>
    private void ChangePersonality(UserPersonalityType type, int configId)
    {
        GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(type, GetPersonalityId(type), isEquip: false));
        SetPersonalityId(type, configId);
        GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(type, configId, isEquip: true));
    }

    /// <summary>
    /// Sets the id without events, which suits the initial load. Other types are ignored.
    /// </summary>
    private static void SetPersonalityId(UserPersonalityType type, int configId)
    {
        switch (type)
        {
            case UserPersonalityType.Head:
                Data.headId = configId;
                break;
            case UserPersonalityType.HeadFrame:
                Data.headFrameId = configId;
                break;
            case UserPersonalityType.Epithet:
                Data.epithetId = configId;
                break;
        }
    }

    /// <summary>
    /// The flags must change first, because both the recomputed red dot and the stored list are
    /// derived from them.
    /// </summary>
    private void MarkSeen(IEnumerable<UserPersonalityInfo> infos)
    {
        foreach (var info in infos)
        {
            info.IsNew = false;
        }

        RefreshRedTip(true);
        SaveRedTipData();
    }

    /// <summary>
    /// The type needn't be known, because config ids are unique across the three types in the
    /// shared dictionary.
    /// </summary>
    private static bool IsDefault(int configId)
    {
        var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
        return configId == constants.DefaultHeadID || configId == constants.DefaultHeadFrameID || configId == constants.DefaultEpithet;
    }

    // On a device without stored data everything is new. Otherwise, what isn't stored counts as seen.
    private void InitPersonalities(IEnumerable<PERSONALITY> personalities)
    {
        // Null means that this device has stored nothing yet, which differs from an empty list.
        var seen = SettingManager.UserDataRedTipInfo?.UserPersonalityDic;
        Data.unlockedUserPersonalityInfos.Clear();
        foreach (var personality in personalities)
        {
            var type = (UserPersonalityType)personality.Type;
            // Add throws on a repeated key, so the server must send each id once, even across
            // types. Default items are never new, whatever the device has stored.
            Data.unlockedUserPersonalityInfos.Add(
                personality.PersonalityId,
                new UserPersonalityInfo(personality.PersonalityId, type, personality.ExpirationTime)
                {
                    IsNew = !IsDefault(personality.PersonalityId) && (seen == null || seen.GetValueOrDefault(personality.PersonalityId)),
                }
            );
            if (personality.Status == 1)
            {
                SetPersonalityId(type, personality.PersonalityId);
            }
        }

        // Comes last, since it looks at the flags of all items loaded above.
        RefreshRedTip(true);
    }
}
