using System.Net;

namespace Vantry.Server;

/// <summary>
/// Limits how many accounts are made from one address, because each stays on the disk for good. A whole school may begin at once. Then those who keep asking
/// are let in one by one, in the order in which they came, however often others ask.
/// </summary>
internal sealed class SignupLimiter
{
    private const int c_BurstSize = 200;
    private const int c_SecondsPerAccount = 5;
    private const int c_GoneAfterSeconds = 30;
    private const int c_NetworkBytes = 6;
    private const int c_MaxWaiting = 1000;
    private readonly Dictionary<string, Door> m_Doors = [];

    /// <param name="who">The account that would be made.</param>
    public bool TryAdmit(IPAddress from, string who)
    {
        byte[] address = (from.IsIPv4MappedToIPv6 ? from.MapToIPv4() : from).GetAddressBytes();
        // Whoever has one long address has all that begin like it, and often those of a whole site.
        string network = Convert.ToHexString(address.AsSpan(0, Math.Min(c_NetworkBytes, address.Length)));
        lock (m_Doors)
        {
            int now = World.Now;
            foreach (var (other, each) in m_Doors)
            {
                if (each.BusyUntil <= now)
                {
                    m_Doors.Remove(other);
                }
            }

            if (!m_Doors.TryGetValue(network, out var door))
            {
                m_Doors.Add(network, door = new Door());
            }

            return door.LetsIn(who, now);
        }
    }

    private sealed class Door
    {
        // In the order in which they came, with the time when each has last asked.
        private OrderedDictionary<string, int> m_Line = [];

        /// <summary>When everybody may begin again, as if each newcomer kept the door busy for a while.</summary>
        public int BusyUntil { get; private set; }

        public bool LetsIn(string who, int now)
        {
            bool HasGone(int askedAt) => Math.Abs(now - askedAt) > c_GoneAfterSeconds;
            if (m_Line.Count >= c_MaxWaiting && !m_Line.ContainsKey(who))
            {
                m_Line = new(m_Line.Where(each => !HasGone(each.Value)));
                if (m_Line.Count >= c_MaxWaiting)
                {
                    return false;
                }
            }

            m_Line[who] = now;
            while (HasGone(m_Line.GetAt(0).Value))
            {
                m_Line.RemoveAt(0);
            }

            // A longer time is left only if the clock was set back.
            int left = BusyUntil - now is var busy and > 0 and <= c_BurstSize * c_SecondsPerAccount ? busy : 0;
            if (left > (c_BurstSize - 1) * c_SecondsPerAccount || m_Line.GetAt(0).Key != who)
            {
                return false;
            }

            m_Line.RemoveAt(0);
            BusyUntil = now + left + c_SecondsPerAccount;
            return true;
        }
    }
}
