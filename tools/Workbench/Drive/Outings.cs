using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Leaves the island now and then for the game house, a journey or a stage.</summary>
public sealed class Outings(Hand hand)
{
    private const int c_MaxStuckMoves = 12;
    private const int c_MaxGames = 7;
    private static readonly TimeSpan s_TimeAtHome = TimeSpan.FromMinutes(4);

    private readonly JourneyPlayer m_Journey = new(hand);
    private readonly MiniGamePlayer m_Game = new(hand);
    private readonly StagePlayer m_Stage = new(hand);
    private readonly HashSet<string> m_Seen = [];
    private DateTime m_NextOuting = WallClock.UtcNow + s_TimeAtHome / 2;
    private int m_Turn;
    private int m_Games;
    private int m_Stuck;

    /// <summary>Continues what was begun. Returns what was done, or null on the island.</summary>
    public string? ContinueOuting()
    {
        if (DoNext() is not { } deed)
        {
            return null;
        }

        // After returning, the player stays on the island for a while.
        m_NextOuting = WallClock.UtcNow + s_TimeAtHome;
        return deed;
    }

    private string? DoNext()
    {
        if (!GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            return null;
        }

        if (MiniGamePlayer.OpenGame != null)
        {
            m_Game.Play();
            return "small games";
        }

        return m_Journey.DoNextStep() ? "steps of journeys"
            : VisitGameHouse() ? "looks into the game house"
            : EnterStage() ? "steps to a stage"
            : PlayStage();
    }

    /// <summary>Makes a journey the next outing, and begins it at once.</summary>
    public void StartJourneyNext() => (m_Turn, m_NextOuting) = (1, WallClock.UtcNow);

    /// <summary>Begins the next outing when it is time.</summary>
    /// <param name="asked">The condition of the main task. An outing that it needs begins earlier.</param>
    public string? StartOuting(Condition? asked)
    {
        int? wanted = asked switch
        {
            Condition.FinishMiniGame => 0,
            Condition.Travel => 1,
            _ => null,
        };
        if (WallClock.UtcNow < m_NextOuting - (wanted == null ? TimeSpan.Zero : s_TimeAtHome * 0.9))
        {
            return null;
        }

        m_NextOuting = WallClock.UtcNow + s_TimeAtHome;
        var (function, form, isPossible) = (wanted ?? m_Turn++ % 3) switch
        {
            0 => (GameFunctionType.MiniGameHouse, UIFormId.MiniGameCollectionForm, true),
            1 => (GameFunctionType.Travel, UIFormId.TravelForm, true),
            _ => (GameFunctionType.Stage, UIFormId.StageChapterSelectForm, HasKeys && CanEnterStage),
        };
        if (!FunctionUnlockMgr.Instance.IsUnlocked(function) || !isPossible)
        {
            return null;
        }

        m_Games = 0;
        ChannelListManager.Instance.JumpUIForm(form);
        return $"way to {function}";
    }

    private static bool HasKeys => StageChapterMgr.Instance.ItemStageGetConfigIds.Count == StageRules.Keys.Length;

    private static bool CanEnterStage =>
        StageElves.HaveStageElf
        || UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket) > 0
            && ElfMgr.Instance.AllElfDic.Values.Any(static elf =>
                elf.CanGoStageLevel && elf.ElfWorkCapacityLeft > elf.DRElf.WorkCapacity / 2
            );

    // Plays each game once, a different one each time, and claims the daily reward.
    private bool VisitGameHouse()
    {
        if (GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm is not MiniGameCollectionForm)
        {
            return false;
        }

        if (MiniGameMgr.Instance.CanReceiveDailyReward)
        {
            hand.Tap("BtnDailyTask");
        }
        else if (
            MiniGamePlayer.FindNodes<MiniGameCollectionFormCell>().FindAll(static cell => cell.ActiveSelf).ElementAtOrDefault(m_Games++)
                is { } cell
            && m_Games <= c_MaxGames
        )
        {
            hand.TapAt(Hand.ScreenPointOf(cell));
        }
        else
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
        }

        return true;
    }

    private bool EnterStage()
    {
        switch (GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)
        {
            case GameLevelUnlockForm when HasKeys:
                // What the last key has brought may still lie over it.
                return Hand.Find("unlockBtnObj") is { } door && hand.TryTap(door);
            case StageChapterSelectForm:
                hand.Tap("m_BtnPlay");
                return true;
            case LevelSelectionForm:
                // If elves still wait in the stage, the form closes by itself as soon as the stage is there.
                if (Hand.Find("BtnPlay") is { } play)
                {
                    hand.TryTap(play);
                }

                return true;
            case LevelElfSelectionForm:
                // Each elf that comes along needs a ticket.
                int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket);
                foreach (
                    var elf in ElfMgr
                        .Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel)
                        .OrderByDescending(static elf => elf.ElfWorkCapacityLeft)
                        .Take(Math.Min(tickets, StageChapterMgr.Instance.CurStageLevel?.ElfCount ?? 1))
                        .ToArray()
                )
                {
                    hand.Tap("Elf" + elf.ElfServerId);
                    hand.Wait(0.5f);
                }

                hand.Tap("m_BtnConfirm");
                return true;
            default:
                return false;
        }
    }

    private string? PlayStage()
    {
        if (
            StageMapMgr.Instance is not { Stage: not null, MapDataLoadComplete: true }
            || GameEntry.UI.GetUIForm(UIFormId.StageMainForm) == null
        )
        {
            return null;
        }

        if (Hand.Find("BtnTake") != null)
        {
            hand.Tap("BtnTake");
            return "stages won";
        }

        if (!GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            return null;
        }

        if (Array.Find(["BtnBook", "BtnBag", "BtnShop"], thing => Hand.Find(thing) != null && m_Seen.Add(thing)) is { } curious)
        {
            hand.Tap(curious);
            return "looks around in a stage";
        }

        m_Stuck = m_Stage.DoNextMove() ? 0 : m_Stuck + 1;
        if (m_Stuck < c_MaxStuckMoves)
        {
            return m_Stuck == 0 ? "moves in a stage" : "waits in a stage";
        }

        // All elves are tired, so they return to the island, and the stage goes on later.
        m_Stuck = 0;
        hand.Tap("BtnBackHome");
        hand.Wait(1);
        hand.Tap("BtnConfirm");
        return "stages left";
    }
}
