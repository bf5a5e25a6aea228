using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Wishing lanterns, and what others do with them.</summary>
internal sealed class LanternsPromises : Promises
{
    private const int c_First = 580001, c_Given = 580002;

    private static LanternManager Lanterns => LanternManager.Instance;

    public LanternsPromises()
    {
        Begins(static player => player.Of<LanternsData>().Lanterns.Add(
            new LanternData { Id = "sample", Kind = c_First, Text = "A chair", At = World.Now - 90000, Status = LanternRules.Landed }));
        Follows(UIFormId.LanternForm, static (player, gains) => player.Give((int)CurrencyType.Gold, 10, gains));
        Retries(UIFormId.LanternSettleForm, "RewardBtn", static () => GameResourceMgr.GetResourceNum((int)CurrencyType.Bless),
            new GameExpand.EXILE_RECORD_INFO { ReleaseId = "sample", ConfigId = c_First, Status = LanternRules.Landed });
        Keeps("lanterns", static () => Lanterns.LanternMadeIDList.Concat(Lanterns.LanternUnlockIDList).Append(Lanterns.PlayerLanternInfo.IsTodayRecordLantern));
        // The player's own has risen before, and the client hears of it with the new kind.
        Happens(static (player, gains) =>
        {
            player.Of<LanternsData>().Day = Vantry.Server.Tasks.Today;
            Vantry.Server.Lanterns.Give(player, c_Given, gains);
            gains.AddLanternId.Add(c_Given);
        });
    }
}
