namespace Vantry.Game;

/// <summary>Offers that open by themselves: when the player comes back to the map or closes a form, never while he plays.</summary>
internal static class PackPopUps
{
    /// <returns>False to whoever plays without guides: these don't interrupt him either.</returns>
    public static bool TryAdd(UIPopupParams popup, object? data = null)
    {
        if (GuideManager.Instance.closeGuide)
        {
            return false;
        }
        GameEntry.UIPopupMgr.AddPopup(popup, data, isTryShowNext: false);
        return true;
    }

    /// <summary>At least one midnight has passed since then.</summary>
    public static bool IsAnotherDay(int last) => TimeUtility.IntervalDay(last, (int)TimeUtility.GetClientEpochTimestamp()) >= 1;

    /// <summary>Notes on this device until when a pack needn't be shown; 0 is for good.</summary>
    public static void SaveShown(string key, long until) => DataFolder.Settings.Set(key, (int)until);

    public static bool MayShow(string key) => !DataFolder.Settings.Has(key) || DataFolder.Settings.GetInt(key) is > 0 and var until && !TimeUtility.JudgeTime(until);
}
