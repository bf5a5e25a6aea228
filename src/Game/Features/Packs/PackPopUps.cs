namespace Vantry.Game;

/// <summary>Offers that open by themselves.</summary>
internal static class PackPopUps
{
    /// <returns>False if guides are switched off, because then offers don't interrupt the player either.</returns>
    public static bool TryAdd(UIPopupParams popup, object? data = null)
    {
        if (GuideManager.Instance.closeGuide)
        {
            return false;
        }

        GameEntry.UIPopupMgr.AddPopup(popup, data);
        return true;
    }

    /// <summary>Whether at least one midnight has passed since the given time.</summary>
    public static bool IsAnotherDay(int last) => TimeUtility.IntervalDay(last, (int)TimeUtility.GetClientEpochTimestamp()) >= 1;

    /// <summary>Stores on this device until when a pack isn't shown again; 0 for never again.</summary>
    public static void HideUntil(string key, long until) => DataFolder.Settings.Set(key, (int)until);

    public static bool MayShow(string key)
    {
        if (!DataFolder.Settings.Has(key))
        {
            return true;
        }

        int hiddenUntil = DataFolder.Settings.GetInt(key);
        return hiddenUntil > 0 && !TimeUtility.JudgeTime(hiddenUntil);
    }
}
