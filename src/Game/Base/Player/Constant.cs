namespace Vantry.Game;

public static class Constant
{
    /// <summary>The names under which settings are stored.</summary>
    public static class Setting
    {
        public const string Language = "Setting.Language";
        public const string SoundGroupMuted = "Setting.{0}Muted";
        public const string SoundGroupVolume = "Setting.{0}Volume";
        public const string MusicMuted = "Setting.MusicMuted";
        public const string SoundMuted = "Setting.SoundMuted";

        // The player's id is added to these names.
        public const string BackpackSortByQuality = "Backpack.SortByQuality";
        public const string UserDataRedTipInfo = "RedDot.UserData";
        public const string SevenDaysTaskTipInfo = "RedDot.SevenDaysTask";

        public static string GetMutedKey(string group) => string.Format(CultureInfo.InvariantCulture, SoundGroupMuted, group);

        public static string GetVolumeKey(string group) => string.Format(CultureInfo.InvariantCulture, SoundGroupVolume, group);
    }
}
