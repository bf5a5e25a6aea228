using System.Net;

namespace Vantry.Server;

/// <summary>Limits how many accounts are made from one address, because each stays on the disk for good. A whole school may begin at once.</summary>
internal sealed class Newcomers
{
    private const int c_AtOnce = 200, c_Pause = 30, c_Network = 6;

    // When everybody from an address may begin again, as if each newcomer kept a door busy for a while.
    private readonly Dictionary<string, int> m_Busy = [];

    public bool MayBegin(IPAddress from)
    {
        byte[] address = (from.IsIPv4MappedToIPv6 ? from.MapToIPv4() : from).GetAddressBytes();
        // Whoever has one long address has all that begin like it, and often those of a whole site.
        string door = Convert.ToHexString(address.AsSpan(0, Math.Min(c_Network, address.Length)));
        lock (m_Busy)
        {
            // A longer time is left only if the clock was set back.
            int now = World.Now, left = m_Busy.GetValueOrDefault(door) - now is var busy and > 0 and <= c_AtOnce * c_Pause ? busy : 0;
            bool isOpen = left <= (c_AtOnce - 1) * c_Pause;
            foreach (var (other, until) in m_Busy)
            {
                if (until <= now)
                {
                    m_Busy.Remove(other);
                }
            }
            m_Busy[door] = now + left + (isOpen ? c_Pause : 0);
            return isOpen;
        }
    }
}
