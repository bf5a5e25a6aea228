namespace Vantry.Tests;

/// <summary>A test that can only test something on Linux. Elsewhere it tells that it was skipped.</summary>
public sealed class LinuxFactAttribute : FactAttribute
{
    public LinuxFactAttribute(bool needsScreen = false) =>
        Skip =
            !OperatingSystem.IsLinux() ? "This needs Linux."
            : needsScreen && Environment.GetEnvironmentVariable("DISPLAY") == null ? "This needs a screen."
            : null;
}

/// <summary>The same with rows of data.</summary>
public sealed class LinuxTheoryAttribute : TheoryAttribute
{
    public LinuxTheoryAttribute() => Skip = new LinuxFactAttribute().Skip;
}
