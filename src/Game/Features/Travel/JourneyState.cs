namespace Vantry.Game;

/// <summary>
/// How far the current journey is. The server has the same journey, but doesn't know what the player has seen of it.
/// <para>
/// If the connection breaks, nobody knows whether the last request was carried out. The journey is <see cref="Unknown"/> then, and is read anew.
/// A start or a step that was carried out goes on from there. An answer to an event that still waits for it is sent once more, so that no
/// game has to be played twice. An end that was carried out is told again, and pays only once.
/// </para>
/// <para>
/// What the server has given is added at once, and only shown later. So nothing is lost if a form closes or the game ends before that. The
/// result of an event that wasn't seen stands in the journal, and the next step can begin.
/// </para>
/// </summary>
public enum JourneyState
{
    /// <summary>The server hasn't described the journey yet, or an answer is missing.</summary>
    Unknown,

    /// <summary>Nobody travels.</summary>
    AtHome,

    /// <summary>The travellers wait for the player to go on.</summary>
    Resting,

    /// <summary>A step was asked for, or the player hasn't seen its result yet.</summary>
    Going,

    /// <summary>The player has asked for the end.</summary>
    Ending,

    /// <summary>The travellers are back, and the player looks at what they have brought.</summary>
    Unpacking,
}
