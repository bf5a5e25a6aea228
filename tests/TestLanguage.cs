using System.Runtime.CompilerServices;

namespace Vantry.Tests;

/// <summary>Tests look for what players read in English, whatever the language of the system.</summary>
internal static class TestLanguage
{
    [ModuleInitializer]
    internal static void Initialize() => Environment.SetEnvironmentVariable("LC_ALL", "C.UTF-8");
}
