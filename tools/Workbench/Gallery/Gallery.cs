using System.Reflection;

namespace Vantry.Workbench;

/// <summary>A method that fills the empty scene with something to look at.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class PageAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>Pages for every widget, effect and figure, to be looked at by people and tests.</summary>
internal static partial class Gallery
{
    public static readonly Dictionary<string, Action> Pages = typeof(Gallery)
        .GetMethods(BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public)
        .Select(method => (method.GetCustomAttribute<PageAttribute>()?.Name, method))
        .Where(page => page.Name != null)
        .ToDictionary(page => page.Name!, page => page.method.CreateDelegate<Action>());
}
