/*
 * Registers the three sign-in activities, each as a factory rather than as a finished object.
 */
namespace Vantry.Game;

internal sealed class SignInFeature : Feature
{
    public SignInFeature()
    {
        AddActivity(static () => new NoviceSevenDaySignInActivity());
        AddActivity(static () => new ThirtyDaysSignInActivity());
        AddActivity(static () => new FourteenDaysSignInActivity());
    }
}
