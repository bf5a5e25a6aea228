using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>Keeps the player's files open to the player. The server, which doesn't know the engine, has this file among its own.</summary>
internal static partial class FileRights
{
    public const UnixFileMode Private = UnixFileMode.UserRead | UnixFileMode.UserWrite;
    private const UnixFileMode c_Group = UnixFileMode.GroupRead | UnixFileMode.GroupWrite;

    // What statx tells of a file.
    private const uint c_AskForOwner = 0b11000;
    private const int c_StatusLength = 64;
    private const int c_UserAt = 5;
    private const int c_GroupAt = 6;

    /// <summary>Gives a file of this user its rights back. Those of others stay as they are, and so does what a group may do with a private file.</summary>
    public static void Restore(string file, UnixFileMode mode = Private)
    {
        try
        {
            if (OperatingSystem.IsWindows())
            {
                new FileInfo(file).IsReadOnly = false;
            }
            else if (File.Exists(file) && ((File.GetUnixFileMode(file) ^ mode) & ~c_Group) != 0)
            {
                File.SetUnixFileMode(file, mode);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Whoever opens the file hears what is wrong with it.
        }
    }

    /// <summary>Opens a file for writing, or only for reading if its owner doesn't let others do more. That is enough to lock it.</summary>
    public static FileStream Open(string file, FileShare share)
    {
        try
        {
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, share);
        }
        catch (UnauthorizedAccessException) when (File.Exists(file))
        {
            return new FileStream(file, FileMode.Open, FileAccess.Read, share);
        }
    }

    /// <summary>What the administrator writes into a player's folder belongs to the player, who couldn't open it otherwise.</summary>
    public static void GiveToFolderOwner(string file)
    {
        uint[] status = new uint[c_StatusLength];
        if (
            OperatingSystem.IsLinux()
            && Environment.IsPrivilegedProcess
            && statx(0, Path.GetDirectoryName(Path.GetFullPath(file))!, 0, c_AskForOwner, status) == 0
        )
        {
            _ = lchown(file, status[c_UserAt], status[c_GroupAt]);
        }
    }

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int statx(int folder, string path, int flags, uint mask, [Out] uint[] status);

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int lchown(string path, uint user, uint group);
}
