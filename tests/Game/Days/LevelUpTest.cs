/*
 * Raises one player from level 5 to 40 and checks after each step that a fresh connection shows
 * nothing the running game lacked. Each round grants experience on the server, waits until the
 * client has the level, and captures the player's belongings. The connection is then dropped and
 * made again, and a second capture is compared with the first. Differences gather in one list that
 * is judged only after the last level, so a single run names them all.
 */
using CommonMap;
using User;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>From level to level: what opens there is there at once, and not only after the next login.</summary>
public sealed class LevelUpTest : PlayTest
{
    private const int c_Young = 5;
    private const int c_Street = 10;
    private const int c_Grown = 40;

    [Fact]
    public void Each_level_brings_at_once_all_that_a_new_connection_shows()
    {
        EnterIslandAfter(static player => player.Data.Level = c_Young);
        List<string> faults = [];
        for (int level = c_Young + 1; level <= c_Grown; level++)
        {
            ActOnServer(static player =>
            {
                var gains = new RESOURCE();
                // The row of the present level holds what leads to the next one: at level 5 its
                // Exp gives level 6, so each round climbs by one.
                player.Give((int)CurrencyType.Exp, World.Tables.DTPlayerLevel[player.Data.Level].Exp, gains);
                player.Pushes.Add(new S_PUSH_RESOURCE { Resource = gains });
            });
            Hand.WaitFor($"level {level}", () => UserDataManager.Instance.GetLevel() == level);
            Hand.Wait(1);
            if (level == c_Street)
            {
                // Its houses are read with the map.
                Hand.GoTo(Map.Cloudrow);
                Hand.GoTo(Map.Island);
            }

            Hand.CloseForms();
            WaitForAnswers();
            // Captured only once open answers are in; a late one would otherwise look like a
            // change made by the connection.
            var before = Belongings.Capture();
            GameEntry.WebSocket.ChangeConnected(false);
            GameEntry.WebSocket.OnConnected();
            Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
            WaitForAnswers();
            // Neighbours ask to be friends whenever they like.
            faults.AddRange(
                Belongings
                    .Capture()
                    .FindChanges(before)
                    .Where(static change => !change.Contains("Friends.ApplyList", StringComparison.Ordinal))
                    .Select(change => $"Level {level} {change}")
            );
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
