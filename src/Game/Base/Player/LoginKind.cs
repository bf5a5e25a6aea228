namespace Vantry.Game;

public static class LoginKind
{
    public const int Device = 1;
    public const int Password = 2;
    public const int Channel = 4;
}
