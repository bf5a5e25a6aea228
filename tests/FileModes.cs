using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vantry.Tests;

/// <summary>The administrator may read and write whatever the modes of files say. Tests of what an ordinary user can't do give that up.</summary>
internal static class FileModes
{
    private const uint c_Version = 0x20080522;
    private const uint c_OverrideModes = 0b1111;
    private const uint c_Stranger = 54321;

    public static void Set(string file, UnixFileMode mode)
    {
        if (!OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(file, mode);
        }
    }

    /// <summary>Only the administrator can give files away.</summary>
    public static bool CanGive => OperatingSystem.IsLinux() && Environment.IsPrivilegedProcess;

    public static void GiveToStranger(string file, UnixFileMode mode)
    {
        Set(file, mode);
        Assert.Equal(0, chown(file, c_Stranger, c_Stranger));
    }

    public static void TakeBack(string file)
    {
        Assert.Equal(0, chown(file, 0, 0));
        Set(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    public static bool IsStrangers(string file)
    {
        using var find = Process.Start(
            new ProcessStartInfo("find", [file, "-maxdepth", "0", "-uid", $"{c_Stranger}"]) { RedirectStandardOutput = true }
        )!;
        return find.StandardOutput.ReadToEnd() != "";
    }

    public static void RunAsOrdinaryUser(Action act)
    {
        if (!OperatingSystem.IsLinux())
        {
            act();
            return;
        }

        // They belong to the thread.
        uint[] thread = [c_Version, 0];
        uint[] rights = new uint[6];
        Assert.Equal(0, capget(thread, rights));
        uint before = rights[0];
        rights[0] &= ~c_OverrideModes;
        Assert.Equal(0, capset(thread, rights));
        try
        {
            act();
        }
        finally
        {
            rights[0] = before;
            Assert.Equal(0, capset(thread, rights));
        }
    }

    [DllImport("libc")]
    public static extern uint umask(uint mode);

    [DllImport("libc")]
    private static extern int chown(string path, uint user, uint group);

    [DllImport("libc")]
    private static extern int capget(uint[] thread, [Out] uint[] rights);

    [DllImport("libc")]
    private static extern int capset(uint[] thread, uint[] rights);
}
