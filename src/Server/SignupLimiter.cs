using System.Net;

namespace Vantry.Server;

/// <summary>
/// Limits how many accounts are created from one network, because each stays on the disk for good. Some hundred may begin at once, such as a whole school.
/// After that, those who keep asking are admitted one by one, in the order in which they came.
/// </summary>
internal sealed class SignupLimiter
{
    private const int c_BurstSize = 200;
    private const int c_SecondsPerAccount = 5;
    private const int c_GoneAfterSeconds = 30;
    private const int c_NetworkBytes = 6;
    private const int c_MaxWaiting = 1000;
    private readonly Dictionary<string, Network> m_Networks = [];

    /// <param name="who">The account that would be made.</param>
    public bool TryAdmit(IPAddress from, string who)
    {
        byte[] address = (from.IsIPv4MappedToIPv6 ? from.MapToIPv4() : from).GetAddressBytes();
        // A site usually has all IPv6 addresses with the same beginning.
        string prefix = Convert.ToHexString(address.AsSpan(0, Math.Min(c_NetworkBytes, address.Length)));
        lock (m_Networks)
        {
            int now = World.Now;
            foreach (var (otherPrefix, other) in m_Networks)
            {
                if (other.BusyUntil <= now)
                {
                    m_Networks.Remove(otherPrefix);
                }
            }

            if (!m_Networks.TryGetValue(prefix, out var network))
            {
                network = new Network();
                m_Networks.Add(prefix, network);
            }

            return network.TryAdmit(who, now);
        }
    }

    private sealed class Network
    {
        // The accounts that wait, in the order in which they came, with the time when each has last asked.
        private OrderedDictionary<string, int> m_Waiting = [];

        /// <summary>When a whole burst of accounts may be created again. Each new account puts this off by some seconds.</summary>
        public int BusyUntil { get; private set; }

        public bool TryAdmit(string who, int now)
        {
            bool HasGone(int askedAt) => Math.Abs(now - askedAt) > c_GoneAfterSeconds;
            if (m_Waiting.Count >= c_MaxWaiting && !m_Waiting.ContainsKey(who))
            {
                m_Waiting = new(m_Waiting.Where(each => !HasGone(each.Value)));
                if (m_Waiting.Count >= c_MaxWaiting)
                {
                    return false;
                }
            }

            m_Waiting[who] = now;
            while (HasGone(m_Waiting.GetAt(0).Value))
            {
                m_Waiting.RemoveAt(0);
            }

            // A longer time is left only if the clock was set back.
            int left = BusyUntil - now;
            if (left is < 0 or > c_BurstSize * c_SecondsPerAccount)
            {
                left = 0;
            }

            if (left > (c_BurstSize - 1) * c_SecondsPerAccount || m_Waiting.GetAt(0).Key != who)
            {
                return false;
            }

            m_Waiting.RemoveAt(0);
            BusyUntil = now + left + c_SecondsPerAccount;
            return true;
        }
    }
}
