/*
 * Events that carry one technology node. The generic base gives each event type its own typed
 * Create, which acquires an event and sets the node, and Clear drops that reference again.
 */
namespace Vantry.Game;

public abstract class TechTreeEvent<TSelf> : GameEvent<TSelf>
    where TSelf : TechTreeEvent<TSelf>, new()
{
    public TechTreeNode? TechTreeNode { get; private set; }

    public static TSelf Create(TechTreeNode node)
    {
        var e = Acquire();
        e.TechTreeNode = node;
        return e;
    }

    public override void Clear() => TechTreeNode = null;
}

public sealed class TechTreeUpdateEventArgs : TechTreeEvent<TechTreeUpdateEventArgs>;

/// <summary>Fired when the conditions for a technology's next level are met.</summary>
public sealed class TechTreeNodeMeetLvUpConditionEventArgs : TechTreeEvent<TechTreeNodeMeetLvUpConditionEventArgs>;
