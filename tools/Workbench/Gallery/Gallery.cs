using System.Reflection;
using Vantry.Config;

namespace Vantry.Workbench;

/// <summary>A method that fills the empty scene with something to look at.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class PageAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>A method that shows something over the island of a new player.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class OverMapAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>A method that returns the data with which a form is opened to be looked at.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class SampleAttribute(UIFormId form) : Attribute
{
    public UIFormId Form => form;
}

/// <summary>Pages for every widget, effect and figure, and data for every form, to be looked at by people and tests.</summary>
internal static partial class Gallery
{
    public static readonly Dictionary<string, Action> Pages =
        Methods<PageAttribute>().ToDictionary(static page => page.Mark.Name, static page => page.Method.CreateDelegate<Action>());

    public static readonly Dictionary<string, Action> OverMap =
        Methods<OverMapAttribute>().ToDictionary(static scene => scene.Mark.Name, static scene => scene.Method.CreateDelegate<Action>());

    private static readonly Dictionary<UIFormId, Func<object?>> s_Samples =
        Methods<SampleAttribute>().ToDictionary(static sample => sample.Mark.Form, static sample => sample.Method.CreateDelegate<Func<object?>>());

    public static object? SampleFor(UIFormId form) => s_Samples.GetValueOrDefault(form)?.Invoke();

    private static IEnumerable<(T Mark, MethodInfo Method)> Methods<T>() where T : Attribute =>
        from method in typeof(Gallery).GetMethods(BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public)
        let mark = method.GetCustomAttribute<T>()
        where mark != null
        select (mark, method);
}
