namespace Vantry.Config;

/// <summary>The game server doesn't start, because something that was played can't be read any more and is in no copy. The next start goes on without it.</summary>
/// <param name="keptAs">The file in which the damaged data are kept.</param>
public sealed class IslandLostException(string keptAs)
    : IOException(
        $"Something that was played here can't be read any more, and there is no copy of it. It is kept as {keptAs}. The next start goes on without it."
    )
{
    public string KeptAs => keptAs;
}
