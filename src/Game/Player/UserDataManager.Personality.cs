using CommonMap;

namespace Vantry.Game;

public partial class UserDataManager
{
    /// <summary>The head that the player shows; the default one until another is chosen.</summary>
    public int GetHeadId() => Data.headId > 0 ? Data.headId : GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultHeadID;
    public int GetHeadFrameId() => Data.headFrameId > 0 ? Data.headFrameId : GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultHeadFrameID;

    public void AddUserPersonality(PERSONALITY personality, bool isNew = true)
    {
        var type = (UserPersonalityType)personality.Type;
        Data.unlockedUserPersonalityInfos[personality.PersonalityId] = new UserPersonalityInfo(personality.PersonalityId, type, personality.ExpirationTime, isNew);
        if (personality.Status == 1)
        {
            Equip(personality.PersonalityId, type);
        }
        GameEntry.Event.Fire(this, UserPersonalityUpdateEventArgs.Create(personality.PersonalityId, type, personality.Status == 1));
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
        foreach (var personality in personalities)
        {
            AddUserPersonality(personality, false);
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
