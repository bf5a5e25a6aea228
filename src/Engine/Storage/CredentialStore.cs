using System.Security.Cryptography;
using System.Text;

namespace Vantry.Engine;

/// <summary>Keeps logins so that neither a copied file nor another user of the machine can read them: encrypted, with a key of this user alone.</summary>
public sealed class CredentialStore(string folder)
{
    private const int c_Nonce = 12, c_Tag = 16;

    private readonly string m_KeyFile = Path.Combine(folder, "key");

    public void Set(string name, string secret)
    {
        byte[] plain = Encoding.UTF8.GetBytes(secret), sealedText = new byte[c_Nonce + c_Tag + plain.Length];
        Span<byte> nonce = sealedText.AsSpan(0, c_Nonce), tag = sealedText.AsSpan(c_Nonce, c_Tag);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(Key(), c_Tag);
        cipher.Encrypt(nonce, plain, sealedText.AsSpan(c_Nonce + c_Tag), tag, Encoding.UTF8.GetBytes(name));
        SafeFile.Write(FileOf(name), sealedText);
    }

    /// <summary>The secret of this name; null when there is none, or when it was changed or sealed by somebody else.</summary>
    public string? Get(string name)
    {
        if (!File.Exists(FileOf(name)))
        {
            return null;
        }
        byte[] sealedText = File.ReadAllBytes(FileOf(name));
        if (sealedText.Length < c_Nonce + c_Tag)
        {
            return null;
        }
        byte[] plain = new byte[sealedText.Length - c_Nonce - c_Tag];
        try
        {
            using var cipher = new AesGcm(Key(), c_Tag);
            Span<byte> nonce = sealedText.AsSpan(0, c_Nonce), tag = sealedText.AsSpan(c_Nonce, c_Tag);
            cipher.Decrypt(nonce, sealedText.AsSpan(c_Nonce + c_Tag), tag, plain, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(plain);
        }
        catch (CryptographicException)
        {
            Log.Warning($"The login '{name}' can't be opened any more.");
            return null;
        }
    }

    public void Remove(string name) => File.Delete(FileOf(name));

    private string FileOf(string name) => Path.Combine(folder, Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(name)))[..24]);

    private byte[] Key()
    {
        if (File.Exists(m_KeyFile) && File.ReadAllBytes(m_KeyFile) is { Length: 32 } known)
        {
            return known;
        }
        byte[] key = RandomNumberGenerator.GetBytes(32);
        Directory.CreateDirectory(folder);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
        {
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }
        using var stream = new FileStream(m_KeyFile, options);
        stream.Write(key);
        return key;
    }
}
