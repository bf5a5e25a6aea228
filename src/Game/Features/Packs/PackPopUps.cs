namespace Vantry.Game;

/// <summary>Offers that open by themselves: one a day, whatever its kind. The others wait beside the map until somebody looks.</summary>
internal static class PackPopUps
{
    /// <param name="remember">Notes when an offer of this kind last opened.</param>
    /// <returns>False when it has to wait for another day.</returns>
    public static bool TryAdd(UIPopupParams popup, object? data = null, Action? remember = null)
    {
        string key = $"OfferShown{UserDataManager.Instance.GetUserId()}";
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        // Whoever plays without guides isn't interrupted by these either.
        if (GuideManager.Instance.closeGuide || TimeUtility.IntervalDay(DataFolder.Settings.GetInt(key), now) < 1)
        {
            return false;
        }
        DataFolder.Settings.Set(key, now);
        GameEntry.UIPopupMgr.AddPopup(popup, data);
        remember?.Invoke();
        return true;
    }

    /// <summary>Notes on this device until when a pack needn't be shown; 0 is for good.</summary>
    public static void SaveShown(string key, long until) => DataFolder.Settings.Set(key, (int)until);

    public static bool MayShow(string key) => !DataFolder.Settings.Has(key) || DataFolder.Settings.GetInt(key) is > 0 and var until && !TimeUtility.JudgeTime(until);
}
