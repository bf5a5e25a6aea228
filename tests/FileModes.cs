using System.Runtime.InteropServices;

namespace Vantry.Tests;

/// <summary>The administrator may read and write whatever the modes of files say. Tests of what an ordinary user can't do give that up.</summary>
internal static class FileModes
{
    private const uint c_Version = 0x20080522;
    private const uint c_OverrideModes = (1 << 1) | (1 << 2);

    public static void Set(string file, UnixFileMode mode)
    {
        if (!OperatingSystem.IsWindows())
        {
            File.SetUnixFileMode(file, mode);
        }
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
    private static extern int capget(uint[] thread, [Out] uint[] rights);

    [DllImport("libc")]
    private static extern int capset(uint[] thread, uint[] rights);
}
