namespace Vantry.Game;

/// <summary>The buildings of the home island.</summary>
public sealed class BuildingMgr : SingLeton<BuildingMgr>
{
}
