namespace Vantry.Game;

/// <summary>What lifts the clouds from a part of a stage.</summary>
public sealed record StageCloudAreaDef(int Id, ConditionParam UnlockCondition);
