namespace Vantry.Game;

public sealed class TrainBuildItemEntity : BuildItemEntity;
