/*
 * Registers what must hold for wishing lanterns. The setup gives the server a landed lantern with
 * the same id and status as the record the settle form is opened with, so that both sides speak of
 * one lantern. The reward's outcome is read from the player's Bless, and the made and unlocked
 * kinds must outlast a new login.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Wishing lanterns, and what others do with them.</summary>
internal sealed class LanternsPromises : Promises
{
    // Whoever opened its form keeps this, and the form changes it.
    private static readonly GameExpand.EXILE_RECORD_INFO s_Landed = new() { ReleaseId = "sample", ConfigId = ThingId.RoundLantern };

    private static LanternManager Lanterns => LanternManager.Instance;

    public LanternsPromises()
    {
        AddSetup(static player =>
        {
            // The record is static and outlives one setup, so its status is put back here;
            // otherwise a form that changed it would open with a lantern already settled.
            s_Landed.Status = LanternRules.Landed;
            player
                .Get<LanternsData>()
                .Lanterns.Add(
                    new LanternData
                    {
                        Id = s_Landed.ReleaseId,
                        Kind = ThingId.RoundLantern,
                        Text = "A chair",
                        At = World.Now - 90000,
                        Status = LanternRules.Landed,
                    }
                );
        });
        ExpectFormUpdate(UIFormId.LanternForm, static (player, gains) => player.Give((int)CurrencyType.Gold, 10, gains));
        ExpectRetryWorks(
            UIFormId.LanternSettleForm,
            "RewardBtn",
            static () => GameResourceMgr.GetResourceNum((int)CurrencyType.Bless),
            s_Landed
        );
        ExpectStateKept(
            "lanterns",
            static () =>
                Lanterns.LanternMadeIDList.Concat(Lanterns.LanternUnlockIDList).Append(Lanterns.PlayerLanternInfo.IsTodayRecordLantern)
        );
        // The player's own has risen before, and the client hears of it with the new kind.
        AddServerChange(
            static (player, gains) =>
            {
                player.Get<LanternsData>().Day = World.Today;
                // Written with its namespace because the property Lanterns above hides the
                // server's class of that name.
                Vantry.Server.Lanterns.Give(player, ThingId.PumpkinLantern, gains);
                gains.AddLanternId.Add(ThingId.PumpkinLantern);
            }
        );
    }
}
