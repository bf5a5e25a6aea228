namespace Vantry.Config;

/// <summary>How a chest in the bag is opened.</summary>
public static class ChestOpening
{
    public const int Free = 1;
    public const int ForDiamonds = 2;
    public const int ForAdvert = 3;
}

/// <summary>How a chest of the tide is opened.</summary>
public static class TideChestOpening
{
    public const int Free = 1;
    public const int ForAdvert = 2;
}

/// <summary>How the copy in a glass pot is paid.</summary>
public static class GlassPotPayment
{
    public const int Diamonds = 1;
    public const int Advert = 2;
}

/// <summary>How a sleeping elf is woken.</summary>
public static class ElfWaking
{
    public const int Free = 1;
    public const int ForAdvert = 2;
    public const int ForDiamonds = 3;
    public const int ForBell = 4;
}

/// <summary>What is sped up on Cloudrow.</summary>
public static class SpeedUpTarget
{
    public const int Fog = 1;

    /// <summary>A batch of goods or a train.</summary>
    public const int Production = 2;
}

/// <summary>What an advert brings, besides gains.</summary>
public static class AdvertPurpose
{
    public const int Journeys = 1;
    public const int Draws = 2;
}
