namespace Vantry.Game;

/// <summary>
/// The channel through which the game came to the player. On the desktop it is the device itself: it is known by its id, and a secret that only it
/// keeps proves it.
/// </summary>
public sealed class QuickSDKMgr : FrameworkComponent
{
    private const string c_Secret = "ChannelSecret";

    /// <summary>Tells whether the player is logged in, with the token and the channel's name of the player.</summary>
    public static void GetCode(Action<bool, string, string> callback)
    {
        var store = DataFolder.Credentials;
        string? secret = store.Get(c_Secret);
        if (secret == null)
        {
            secret = Convert.ToHexString(System.Security.Cryptography.RandomNumberGenerator.GetBytes(32));
            store.Set(c_Secret, secret);
        }
        callback(true, secret, AccountCtrl.DeviceId);
    }
}
