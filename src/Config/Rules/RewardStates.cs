namespace Vantry.Config;

/// <summary>How far a reward of a fund is.</summary>
public static class FundRewardState
{
    public const int Pending = 1;
    public const int Ready = 2;
    public const int Taken = 3;
}

/// <summary>How far one day's reward of a first purchase is.</summary>
public static class FirstPurchaseDayState
{
    public const int Ready = 1;
    public const int Taken = 2;
    public const int Pending = 3;
}

/// <summary>How far the daily gift for adverts is.</summary>
public static class AdvertGiftState
{
    public const uint Taken = 0;
    public const uint Available = 1;
}

/// <summary>How far a gift for a number of days is.</summary>
public static class DaysGiftState
{
    public const int NotReached = 0;
    public const int Ready = 1;
    public const int Taken = 2;
}

/// <summary>Which lot the player draws.</summary>
public static class DailyLotKind
{
    public const int Today = 1;
    public const int Missed = 2;
}

public static class SignInState
{
    public const int Open = 1;
}

public static class GiftCodeResult
{
    public const int Redeemed = 1;
    public const int Void = 2;
    public const int Repeated = 3;
}
