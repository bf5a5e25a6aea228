namespace Vantry.Game;

/// <summary>
/// The channel through which the game came to the player. On the desktop it is the device itself: it is known by its id, and a secret that only it
/// keeps proves it.
/// </summary>
public sealed class QuickSDKMgr : FrameworkComponent
{
    private const string c_Secret = "ChannelSecret", c_Uid = "ChannelUid";

    /// <summary>Tells whether the player is logged in, with the token and the channel's name of the player.</summary>
    public static void GetCode(Action<bool, string, string> callback)
    {
        var store = DataFolder.Credentials;
        string? secret = store.Get(c_Secret), uid = store.Get(c_Uid);
        if (secret == null)
        {
            // Nobody can prove any more who played here before: that account would refuse every secret.
            (secret, uid) = (Convert.ToHexString(System.Security.Cryptography.RandomNumberGenerator.GetBytes(32)), Guid.NewGuid().ToString("N"));
            store.Set(c_Secret, secret);
        }
        else
        {
            uid ??= AccountCtrl.DeviceId;
        }
        // Kept beside its secret: lost preferences don't lose the island.
        store.Set(c_Uid, uid);
        callback(true, secret, uid);
    }
}
