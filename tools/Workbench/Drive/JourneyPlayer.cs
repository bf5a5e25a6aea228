using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Plays journeys: chooses a destination and elves, reacts to events, and collects the rewards.</summary>
public sealed class JourneyPlayer(Hand hand)
{
    private readonly Random m_Whim = new(1);
    private readonly HashSet<string> m_Seen = [];
    private bool m_IsBack;

    private static TravelMgr Travel => TravelMgr.Instance;

    /// <summary>Whether at least two elves can travel and the player has a ticket.</summary>
    public static bool CanStartJourney =>
        Travel.DestinationId != 0
        || UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.TravelTicket) > 0
            && ElfMgr.Instance.AllElfDic.Values.Count(static elf =>
                elf
                    is {
                        ElfWorkCapacityLeft: > 0,
                        IsInStage: false,
                        DRElf.TravelUnenable: false,
                        ActionStatusValue: ElfAction.Idle or ElfAction.Interacting
                    }
            ) >= TravelRules.MinElves;

    /// <summary>Does the next step in the topmost form. Returns false if the form has nothing to do with journeys.</summary>
    public bool DoNextStep()
    {
        switch (GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)
        {
            case TravelForm:
                return TapOnce("BtnPostcard", "BtnOpenTravelLog", "BtnLevelUp")
                    || Travel.CanLevelUp() && !m_Seen.Contains($"{Travel.Level}") && TapFirst("BtnLevelUp")
                    || !m_IsBack && CanStartJourney && TapFirst("m_BtnBackTravel", "m_OrdinaryBtnSelectElf")
                    || CloseForms();
            case TravelLevelUpForm when Travel.CanLevelUp() && m_Seen.Add($"{Travel.Level}"):
                return TapFirst("m_BtnLevelUp");
            case TravelAddressForm:
                return TapOnce("BtnArea", "BtnMap") || TapFirst("BtnSelectItems");
            case TravelMapForm:
                return TapFirst("Area1/BtnArea");
            case TravelElfSelectionForm:
                return SelectElves();
            case SelectItemsCarryForm:
                return TapOnce("BtnItem") || TapFirst("BtnSelectElf");
            case TravelDestinationExtractionForm:
                return TapFirst("m_BtnConfirm") || true;
            case TravelingForm:
                return TapFirst("BtnAccept", "BtnEnd", "BtnGo") || true;
            case TravelingEventForm:
                return TapFirst($"BtnAnswer{m_Whim.Next(1, 4)}");
            case TravelTurntableForm:
                return TapFirst("m_BtnSpin") || true;
            case TravelingPKForm:
                return true;
            case TravelEndingForm:
                m_IsBack = true;
                return TapFirst("OpenPostCard", "PostCard", "Xiangzi", "BtnNext") || true;
            default:
                return false;
        }
    }

    // Chooses as many elves as possible, the strongest first.
    private bool SelectElves()
    {
        int asked = Travel.m_SelectedElfInfos.Count;
        // The lower elves of a long list are outside the screen, so the visible ones are tapped.
        if (
            asked < Travel.MaxElfCount
            && MiniGamePlayer
                .FindNodes<Button>()
                .Where(static cell => cell.Name == "Cell")
                .Select(Hand.ScreenPointOf)
                .OrderBy(static place => place.X - 10 * place.Y)
                .FirstOrDefault()
                is { X: > 0 } first
        )
        {
            hand.TapAt(first);
            if (Travel.m_SelectedElfInfos.Count > asked)
            {
                return true;
            }
        }

        return Travel.m_SelectedElfInfos.Count >= TravelRules.MinElves ? TapFirst("BtnConfirm") : CloseForms();
    }

    // Optional buttons are tapped once.
    private bool TapOnce(params string[] things) =>
        Array.Find(things, thing => !m_Seen.Contains(thing) && Hand.Find(thing) != null) is { } thing
        && m_Seen.Add(thing)
        && TapFirst(thing);

    private bool TapFirst(params string[] things)
    {
        if (things.Select(Hand.Find).FirstOrDefault(static thing => thing != null) is not { } thing)
        {
            return false;
        }

        // The form may just be closing.
        hand.TryTap(thing);
        return true;
    }

    // Closes the forms, because one journey at a time is enough.
    private bool CloseForms()
    {
        m_IsBack = false;
        GameEntry.UI.CloseUIForm(UIGroupId.Default);
        return true;
    }
}
