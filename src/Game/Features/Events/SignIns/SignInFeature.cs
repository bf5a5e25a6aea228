namespace Vantry.Game;

internal sealed class SignInFeature : Feature
{
    public SignInFeature()
    {
        Runs(static () => new NoviceSevenDaySignInActivity());
        Runs(static () => new ThirtyDaysSignInActivity());
        Runs(static () => new FourteenDaysSignInActivity());
    }
}
