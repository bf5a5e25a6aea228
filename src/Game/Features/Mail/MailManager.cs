namespace Vantry.Game;

/// <summary>The player's letters.</summary>
public sealed class MailManager : SingLeton<MailManager>
{
    /// <summary>Brings the letters up to date.</summary>
    public void RequestSync(Action onComplete) => onComplete();
}
