/*
 * Keeps the heads, head frames and epithets that the player owns, and which of them are worn. A
 * snapshot replaces the collection through InitPersonalities, AddUserPersonality adds or renews
 * one item, and CheckUserPersonalityExpiration, run on each heartbeat reply, takes out what has
 * lapsed. Equip only writes the worn id, so its callers have to fire the event.
 */
using CommonMap;

namespace Vantry.Game;

public partial class UserDataManager
{
    /// <summary>The profile has something new.</summary>
    public bool IsShowRedTip { get; private set; }

    /// <summary>The head that the player shows; the default one until another is chosen.</summary>
    public int GetHeadId() => Data.headId > 0 ? Data.headId : GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultHeadID;
    public int GetHeadFrameId() => Data.headFrameId > 0 ? Data.headFrameId : GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultHeadFrameID;

    public void AddUserPersonality(PERSONALITY personality, bool isNew = true)
    {
        var type = (UserPersonalityType)personality.Type;
        // Keyed by id, so a second grant of the same item replaces its expiry instead of adding an
        // entry.
        Data.unlockedUserPersonalityInfos[personality.PersonalityId] = new UserPersonalityInfo(personality.PersonalityId, type, personality.ExpirationTime, isNew);
        if (personality.Status == 1)
        {
            Equip(personality.PersonalityId, type);
        }
        GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(type, personality.PersonalityId, personality.Status == 1));
    }

    public void AddEmoji(int emojiId)
    {
        if (!Data.EmojiList.Contains(emojiId))
        {
            Data.EmojiList.Add(emojiId);
        }
    }

    private void InitPersonalities(IEnumerable<PERSONALITY> personalities)
    {
        Data.unlockedUserPersonalityInfos.Clear();
        // Each item goes the common way, so those with status 1 are put on and an event is fired
        // for each, but none is marked as new.
        foreach (var personality in personalities)
        {
            AddUserPersonality(personality, false);
        }
    }

    // What is worn gives way to the first of its kind that stays; without one it is worn on.
    private void CheckUserPersonalityExpiration()
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        var owned = Data.unlockedUserPersonalityInfos;
        // An ExpirationTime of 0 never lapses, and one equal to now already has. ToArray fixes the
        // list first, because the loop removes from the same dictionary.
        foreach (var info in owned.Values.Where(info => info.ExpirationTime > 0 && info.ExpirationTime <= now).ToArray())
        {
            owned.Remove(info.ConfigId);
            var type = info.PersonalityType;
            // The head getters fall back to the default, so a default head or frame counts as worn
            // while nothing else is chosen.
            bool isWorn = info.ConfigId == type switch
            {
                UserPersonalityType.Head => GetHeadId(),
                UserPersonalityType.HeadFrame => GetHeadFrameId(),
                UserPersonalityType.Epithet => Data.epithetId,
                _ => 0
            };
            var next = isWorn ? owned.Values.FirstOrDefault(each => each.PersonalityType == type && each.ExpirationTime == 0) : null;
            // A worn item without a permanent successor leaves the collection silently: its id
            // stays in Data and no event is fired.
            if (!isWorn || next != null)
            {
                GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(type, info.ConfigId, false));
            }
            if (next != null)
            {
                Equip(next.ConfigId, type);
                GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(type, next.ConfigId, true));
            }
        }
    }

    private static void Equip(int configId, UserPersonalityType type)
    {
        switch (type)
        {
            case UserPersonalityType.Head: Data.headId = configId; break;
            case UserPersonalityType.HeadFrame: Data.headFrameId = configId; break;
            case UserPersonalityType.Epithet: Data.epithetId = configId; break;
        }
    }
}
