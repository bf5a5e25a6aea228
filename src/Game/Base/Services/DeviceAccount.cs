using System.Security.Cryptography;

namespace Vantry.Game;

/// <summary>The account of this device, and the secret that proves it.</summary>
public static class DeviceAccount
{
    private const string c_Secret = "ChannelSecret", c_Uid = "ChannelUid";

    /// <summary>Makes one at the first start. Says so, once, when the last one can't be opened any more.</summary>
    public static ChannelUser Find()
    {
        var store = DataFolder.Credentials;
        string? secret = store.Get(c_Secret), uid = store.Get(c_Uid);
        if (secret == null && store.Has(c_Secret) || uid == null && store.Has(c_Uid))
        {
            // Nobody can prove any more who played here before. That is worth a word before another island begins.
            store.SetAside(c_Secret);
            store.SetAside(c_Uid);
            throw new IOException(Texts.Say("这台设备的登录信息已损坏，无法再打开原来的小岛。再次开始将会得到一座新的小岛。"));
        }
        bool isNew = secret == null;
        uid ??= isNew ? Guid.NewGuid().ToString("N") : AccountCtrl.DeviceId;
        secret ??= Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        // Kept beside its secret: lost preferences don't lose the island. Said each time, so that a lost copy is there again.
        if (!(store.Set(c_Secret, secret) && store.Set(c_Uid, uid)) && isNew)
        {
            throw new IOException(Texts.Say("登录信息无法保存。磁盘满了吗？"));
        }
        return new ChannelUser(uid, Environment.UserName, secret);
    }
}
