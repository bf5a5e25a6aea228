using System.Security.Cryptography;
using System.Text;

namespace Vantry.Engine;

/// <summary>
/// Keeps logins so that neither a copied file nor another user of the machine can read them: encrypted, with a key of this user alone. Whoever loses one
/// loses what was played with it, so that of each file there are two.
/// </summary>
public sealed class CredentialStore(string folder)
{
    private const int c_Nonce = 12, c_Tag = 16, c_Key = 32;

    private readonly string m_KeyFile = Path.Combine(folder, "key");

    /// <summary>Writes what isn't there yet, or no longer. False when the disk refuses.</summary>
    public bool Set(string name, string secret)
    {
        byte[] key = FindKey() ?? RandomNumberGenerator.GetBytes(c_Key);
        if (!Write(m_KeyFile, [.. key, .. SHA256.HashData(key)]))
        {
            return false;
        }
        if (Copies(FileOf(name)).Count(copy => Open(key, name, copy) == secret) == NamesOf(name).Length)
        {
            return true;
        }
        byte[] plain = Encoding.UTF8.GetBytes(secret), sealedText = new byte[c_Nonce + c_Tag + plain.Length];
        Span<byte> nonce = sealedText.AsSpan(0, c_Nonce), tag = sealedText.AsSpan(c_Nonce, c_Tag);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(key, c_Tag);
        cipher.Encrypt(nonce, plain, sealedText.AsSpan(c_Nonce + c_Tag), tag, Encoding.UTF8.GetBytes(name));
        return Write(FileOf(name), sealedText);
    }

    /// <summary>The secret of this name; null when there is none, or when it was changed or sealed by somebody else.</summary>
    public string? Get(string name)
    {
        if (FindKey() is { } key && Copies(FileOf(name)).Select(copy => Open(key, name, copy)).OfType<string>().FirstOrDefault() is { } secret)
        {
            return secret;
        }
        if (Has(name))
        {
            Log.Warning($"The login '{name}' can't be opened any more.");
        }
        return null;
    }

    /// <summary>There is one, whether it can be opened or not.</summary>
    public bool Has(string name) => Copies(FileOf(name)).Any();

    /// <summary>Makes room for another one. What was there can be brought back by hand.</summary>
    public void SetAside(string name)
    {
        foreach (string file in NamesOf(FileOf(name)).Where(File.Exists))
        {
            SafeFile.TryMove(file, file + ".broken");
        }
    }

    private static string[] NamesOf(string file) => [file, file + ".kept"];

    private static IEnumerable<byte[]> Copies(string file) => NamesOf(file).Where(File.Exists).Select(File.ReadAllBytes);

    private static bool Write(string file, byte[] bytes) => NamesOf(file).All(name =>
        File.Exists(name) && File.ReadAllBytes(name).AsSpan().SequenceEqual(bytes) || SafeFile.Write(name, bytes, isPrivate: true));

    private static string? Open(byte[] key, string name, byte[] sealedText)
    {
        if (sealedText.Length < c_Nonce + c_Tag)
        {
            return null;
        }
        byte[] plain = new byte[sealedText.Length - c_Nonce - c_Tag];
        try
        {
            using var cipher = new AesGcm(key, c_Tag);
            Span<byte> nonce = sealedText.AsSpan(0, c_Nonce), tag = sealedText.AsSpan(c_Nonce, c_Tag);
            cipher.Decrypt(nonce, sealedText.AsSpan(c_Nonce + c_Tag), tag, plain, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(plain);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    private string FileOf(string name) => Path.Combine(folder, Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(name)))[..24]);

    // Its hash follows it. Earlier versions wrote it alone.
    private byte[]? FindKey() => Copies(m_KeyFile)
        .Where(static found => found.Length == c_Key || found.Length > c_Key && found.AsSpan(c_Key).SequenceEqual(SHA256.HashData(found.AsSpan(0, c_Key))))
        .MaxBy(static found => found.Length)?[..c_Key];
}
