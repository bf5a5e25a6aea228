/*
 * Compares one elf's quality, level and chain with a list of conditions and words the result for
 * the player. The Current properties must be set first, since the checks read them when they run.
 * ValidateSingle turns a condition into a ConditionFailure, ValidateAll keeps those with a part
 * that failed, and the instance's text methods build on that list. The static description methods
 * need no elf and word only what a condition asks.
 */
using System.Globalization;

namespace Vantry.Config;

/// <summary>Checks whether an elf meets the conditions of a destination. An empty message means that it does.</summary>
public sealed class TravelConditionValidator
{
    public Quality CurrentQuality { get; set; }
    public int CurrentLevel { get; set; }
    public int CurrentSpiritChain { get; set; }

    /// <summary>
    /// Gives a ConditionFailure even if all parts match. Quality C and ID 0 ask for nothing: with
    /// quality C, Num 5 and ID 0, an elf of level 3 gets true, false, true.
    /// </summary>
    public ConditionFailure ValidateSingle(TravelCondition condition) =>
        new(
            condition,
            condition.Quality == Quality.C || CurrentQuality >= condition.Quality,
            CurrentLevel >= condition.Num,
            condition.ID == 0 || CurrentSpiritChain == condition.ID
        );

    public List<ConditionFailure> ValidateAll(IEnumerable<TravelCondition> conditions) =>
        [.. conditions.Select(ValidateSingle).Where(failure => !failure.QualityMatch || !failure.LevelMatch || !failure.ChainMatch)];

    /// <summary>
    /// Concat calls ToString on each failure, so messages join without a separator, and no failures
    /// give "".
    /// </summary>
    public string GetValidationMessage(IEnumerable<TravelCondition> conditions) => string.Concat(ValidateAll(conditions));

    public static string GetRequirementDescription(TravelCondition condition)
    {
        List<string> parts = [];
        if (condition.Quality != Quality.C)
        {
            parts.Add(QualityWords.GetQualityLaunge(condition.Quality));
        }

        // The level is added even if it is 0, unlike in ConditionDescriptionHelper.
        parts.Add(Filled(ConfigEnv.Text("Common/LevelInText"), condition.Num));
        if (condition.ID != 0)
        {
            parts.Add(Filled(ConfigEnv.Text("UI/Travel/ElfOfKind"), condition.ID));
        }

        return ConfigEnv.Text("UI/Travel/Needs") + string.Join(' ', parts);
    }

    public string GetFailedConditionsDetail(IEnumerable<TravelCondition> conditions) =>
        string.Join('\n', ValidateAll(conditions).Select(failure => GetRequirementDescription(failure.Condition)));

    internal static string Filled(string format, object value) => string.Format(CultureInfo.InvariantCulture, format, value);
}

/// <summary>The result of checking one condition.</summary>
public sealed record ConditionFailure(TravelCondition Condition, bool QualityMatch, bool LevelMatch, bool ChainMatch)
{
    /// <summary>The first reason why the elf can't go.</summary>
    public string GetFailureMessage()
    {
        if (!QualityMatch)
        {
            return ConfigEnv.Text("UI/Travel/OtherQuality");
        }

        if (!LevelMatch)
        {
            return ConfigEnv.Text("UI/Travel/LevelTooLow");
        }

        // Quality and level have matched here, so only the chain can still fail.
        if (ChainMatch)
        {
            return "";
        }

        // The first elf with this KeyChain lends its name; without tables, elf or name, the ID is
        // shown.
        string? name = ConfigEnv.Tables()?.DTElfConfig.DataList.Find(elf => elf.KeyChain == Condition.ID)?.Name;
        return TravelConditionValidator.Filled(ConfigEnv.Text("UI/Travel/NeedsElf"), string.IsNullOrEmpty(name) ? Condition.ID : name);
    }

    /// <summary>
    /// Replaces the member listing that a record prints by default; GetValidationMessage relies on
    /// this.
    /// </summary>
    public override string ToString() => GetFailureMessage();
}

/// <summary>Describes the conditions of a destination.</summary>
public static class ConditionDescriptionHelper
{
    public static string GetRequirementDescription(TravelCondition condition)
    {
        List<string> parts = [];
        if (condition.Quality != Quality.C)
        {
            parts.Add(QualityWords.GetQualityLaunge(condition.Quality));
        }

        if (condition.Num != 0)
        {
            parts.Add(TravelConditionValidator.Filled(ConfigEnv.Text("UI/Travel/ElfOfLevel"), condition.Num));
        }

        if (condition.ID != 0)
        {
            // ChainName is itself a text key, so it goes through ConfigEnv.Text below.
            string? chain = ConfigEnv.Tables()?.DTChainConfig.GetOrDefault(condition.ID)?.ChainName;
            parts.Add(
                TravelConditionValidator.Filled(ConfigEnv.Text("UI/Travel/ElfOfKind"), chain == null ? condition.ID : ConfigEnv.Text(chain))
            );
        }

        // If nothing is asked, only the leading text remains.
        return ConfigEnv.Text("UI/Travel/Needs") + string.Join(ConfigEnv.Text("Common/Comma"), parts);
    }

    public static string GetRequirementsDescription(IEnumerable<TravelCondition>? conditions) =>
        string.Concat((conditions ?? []).Select(GetRequirementDescription));
}
