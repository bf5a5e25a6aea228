namespace Vantry.Game;

/// <summary>What can be drawn, and from which pool the player draws.</summary>
public sealed class DrawCardManager : SingLeton<DrawCardManager>
{
    /// <summary>The pools that are open, in the order in which they are shown.</summary>
    public List<DRPrizePool> m_Current_PrizePool { get; } = [];
    public int CurrentPoolId { get; set; }

    /// <summary>The ticket that the current pool takes.</summary>
    public int m_CurrentTicket { get; set; }
    public bool m_CurrentSpecial { get; set; }
}
