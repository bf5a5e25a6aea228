namespace Vantry.Game;

public sealed class TechTreeBuildItemEntity : BuildItemEntity;
