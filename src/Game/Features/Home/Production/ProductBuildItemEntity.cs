namespace Vantry.Game;

public sealed class ProductBuildItemEntity : BuildItemEntity;
