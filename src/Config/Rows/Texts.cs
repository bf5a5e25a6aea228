namespace Vantry.Config;

// Rows that only add the texts and pictures of their columns. Texts are looked up each time, because the language may change.

public sealed partial class DRItemCurrencyDef
{
    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);
}

public sealed partial class DRHomeItemDef
{
    public string Name => ConfigEnv.Text(KeyName);

    /// <summary>What it is for in plain words, and the sentence about it in the next line.</summary>
    public string Desc => ConfigEnv.Describe(KeyUse, KeyDesc);
}

public sealed partial class DRTaskDef
{
    public string I2TaskDescription => ConfigEnv.Text(TaskDescription);
}

public sealed partial class DRAchievementMission
{
    public string I2AchievementName => ConfigEnv.Text(AchievementName);
}

public sealed partial class DRAchievementType
{
    public string I2AchievementType => ConfigEnv.Text(AchievementType);
}

public sealed partial class DRWeather
{
    public string Desc => ConfigEnv.Text(KeyDesc);
}

public sealed partial class DRPrizePool
{
    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);
}

public sealed partial class DRUserPersonality
{
    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);
    public string UnlockDesc => ConfigEnv.Text(KeyUnlockDesc);
}

public sealed partial class DRActivity
{
    public string Name => ConfigEnv.Text(LabelName);
    public string IconPath => "Activity/Icon/" + Icon;
}

public sealed partial class DRFunctionUnlock
{
    public string Name => ConfigEnv.Text(KeyName);
    public string IconPath => Icon;
}

public sealed partial class DRChannelList
{
    public string Name => ConfigEnv.Text(KeyName);
}
