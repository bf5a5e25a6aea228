using System.Security.Cryptography;

namespace Vantry.Game;

/// <summary>The account of this device, with the secret that proves it.</summary>
public static class DeviceAccount
{
    private const string c_SecretName = "ChannelSecret";
    private const string c_UidName = "ChannelUid";

    /// <summary>Returns the account, and creates one at the first start. Throws once if the stored one can't be read, and then creates a new one.</summary>
    public static ChannelUser GetOrCreate()
    {
        var store = DataFolder.Credentials;
        string? secret = store.Get(c_SecretName);
        string? uid = store.Get(c_UidName);
        bool isSecretDamaged = secret == null && store.Has(c_SecretName);
        bool isAccountIncomplete = (secret == null || uid == null) && store.Has(c_UidName);
        if (isSecretDamaged || isAccountIncomplete)
        {
            // Without the secret the old island is lost. The player must know that before a new one begins.
            store.SetAside(c_SecretName);
            store.SetAside(c_UidName);
            throw new IOException(Texts.Get("UI/Login/Damaged"));
        }

        bool isNew = secret == null;
        uid ??= isNew ? Guid.NewGuid().ToString("N") : AccountCtrl.DeviceId;
        secret ??= Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        // The id is stored with the secret, so that the account doesn't depend on the preferences. Written each time, to restore lost copies.
        if (!(store.Set(c_SecretName, secret) && store.Set(c_UidName, uid)) && isNew)
        {
            throw new IOException(Texts.Get("UI/Login/NotKept"));
        }

        return new ChannelUser(uid, Environment.UserName, secret);
    }
}
