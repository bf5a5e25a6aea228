namespace Vantry.Game;

public sealed class RestaurantBuildItemEntity : BuildItemEntity;
