using System.Security.Cryptography;
using System.Text;

namespace Vantry.Engine;

/// <summary>
/// Stores logins encrypted with a key of this user, so that neither a copy of the file nor another user of the machine can read them. There are two copies
/// of each file, because a player who loses a login loses the account.
/// </summary>
public sealed class CredentialStore(string folder)
{
    private const int c_NonceBytes = 12;
    private const int c_TagBytes = 16;
    private const int c_KeyBytes = 32;

    private readonly string m_KeyFile = Path.Combine(folder, "key");

    /// <summary>Writes the copies that are missing or out of date. Returns false if the disk refuses.</summary>
    public bool Set(string name, string secret)
    {
        byte[] key = FindKey() ?? RandomNumberGenerator.GetBytes(c_KeyBytes);
        if (!Write(m_KeyFile, [.. key, .. SHA256.HashData(key)]))
        {
            return false;
        }

        if (Copies(FileOf(name)).FirstOrDefault(copy => Decrypt(key, name, copy) == secret) is { } written)
        {
            return Write(FileOf(name), written);
        }

        byte[] plain = Encoding.UTF8.GetBytes(secret);
        byte[] sealedText = new byte[c_NonceBytes + c_TagBytes + plain.Length];
        Span<byte> nonce = sealedText.AsSpan(0, c_NonceBytes);
        Span<byte> tag = sealedText.AsSpan(c_NonceBytes, c_TagBytes);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(key, c_TagBytes);
        cipher.Encrypt(nonce, plain, sealedText.AsSpan(c_NonceBytes + c_TagBytes), tag, Encoding.UTF8.GetBytes(name));
        return Write(FileOf(name), sealedText);
    }

    /// <summary>The secret of this name. Null if there is none, or if it was changed or encrypted with another key.</summary>
    public string? Get(string name)
    {
        if (
            FindKey() is { } key
            && Copies(FileOf(name)).Select(copy => Decrypt(key, name, copy)).OfType<string>().FirstOrDefault() is { } secret
        )
        {
            return secret;
        }

        if (Has(name))
        {
            Log.Warning($"The login '{name}' can't be opened any more.");
        }

        return null;
    }

    /// <summary>Whether there is a secret of this name, even if it can't be decrypted.</summary>
    public bool Has(string name) => CopyPathsOf(FileOf(name)).Any(File.Exists);

    /// <summary>Renames the files of a secret to make room for another. They can be restored by hand.</summary>
    public void SetAside(string name)
    {
        foreach (string file in CopyPathsOf(FileOf(name)).Where(File.Exists))
        {
            SafeFile.TryMove(file, file + ".broken");
        }
    }

    private static string[] CopyPathsOf(string file) => [file, file + ".kept"];

    // One copy that serves is enough. Whoever finds none learns at the end which can't be read, so that no new login takes its place.
    private static IEnumerable<byte[]> Copies(string file)
    {
        string[] paths = [.. CopyPathsOf(file).Where(File.Exists)];
        return paths.Select(TryRead).OfType<byte[]>().Concat(paths.Select(File.ReadAllBytes));
    }

    private static byte[]? TryRead(string path)
    {
        try
        {
            return File.ReadAllBytes(path);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    // One copy is enough to go on.
    private static bool Write(string file, byte[] bytes) =>
        CopyPathsOf(file).Count(path => TryRead(path).AsSpan().SequenceEqual(bytes) || SafeFile.Write(path, bytes, isPrivate: true)) > 0;

    private static string? Decrypt(byte[] key, string name, byte[] sealedText)
    {
        if (sealedText.Length < c_NonceBytes + c_TagBytes)
        {
            return null;
        }

        byte[] plain = new byte[sealedText.Length - c_NonceBytes - c_TagBytes];
        try
        {
            using var cipher = new AesGcm(key, c_TagBytes);
            Span<byte> nonce = sealedText.AsSpan(0, c_NonceBytes);
            Span<byte> tag = sealedText.AsSpan(c_NonceBytes, c_TagBytes);
            cipher.Decrypt(nonce, sealedText.AsSpan(c_NonceBytes + c_TagBytes), tag, plain, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(plain);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    private string FileOf(string name) => Path.Combine(folder, Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(name)))[..24]);

    // The key is followed by its hash. Earlier versions wrote the key alone.
    private byte[]? FindKey() =>
        Copies(m_KeyFile)
            .FirstOrDefault(static found =>
                found.Length == c_KeyBytes
                || found.Length > c_KeyBytes && found.AsSpan(c_KeyBytes).SequenceEqual(SHA256.HashData(found.AsSpan(0, c_KeyBytes)))
            )
            ?[..c_KeyBytes];
}
