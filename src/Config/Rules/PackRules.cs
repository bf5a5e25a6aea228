namespace Vantry.Config;

/// <summary>Where an endless pack comes from.</summary>
public static class EndlessPackSource
{
    public const int Table = 2;
}

/// <summary>What the client asks about offers that come up by themselves.</summary>
public static class TriggerPackQuery
{
    public const int All = 1;
    public const int ConditionMet = 2;
}
