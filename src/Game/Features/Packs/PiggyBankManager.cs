using Activity;
using CommonMap;

namespace Vantry.Game;

/// <summary>The piggy bank, which saves a part of what the player earns until it is opened.</summary>
public sealed class PiggyBankManager : MonoSingLeton<PiggyBankManager>
{
    private const string c_RedDot = nameof(GameFunctionType.PiggyBank);

    public List<PIGGY_BANK_ACTIVITY_LIST> BankList { get; } = [];

    public PIGGY_BANK_ACTIVITY_LIST? m_CurrentPiggy_Bank => BankList.FirstOrDefault();

    /// <summary>The row of the current piggy bank; null if there is none.</summary>
    public DRPiggyBankPack? Pack => GameEntry.ConfigTable.Tables.DTPiggyBankPack.GetOrDefault(m_CurrentPiggy_Bank?.GearPackId ?? 0);

    public bool IsUnlocked { get; private set; }

    // Whether the player has seen that the current piggy bank can be opened.
    private bool IsSeen
    {
        get => DataFolder.Preferences.GetInt(SeenKey) == 1;
        set => DataFolder.Preferences.Set(SeenKey, value ? 1 : 0);
    }

    private string SeenKey => $"PiggyBank{UserDataManager.Instance.GetUserId()}{m_CurrentPiggy_Bank?.GearPackId}BaseReward";

    public override void Init()
    {
        Scope.Handle<S_ACTIVITY_PIGGY_BANK_POINTS_PUSH>(S_ACTIVITY_PIGGY_BANK_POINTS_PUSH);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateAvailability());
        // The piggy bank may have been paid before this login.
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args =>
            PuchaseFinishUpdatePro(args.Clean.ProductId == m_CurrentPiggy_Bank?.GearPackId)
        );
    }

    public void Initialization()
    {
        IsUnlocked = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.PiggyBank);
        Scope.KeepUpToDate(ACTIVITY_PIGGY_BANK_INFO, GameFunctionType.PiggyBank);
    }

    public void ACTIVITY_PIGGY_BANK_INFO() =>
        Scope.Ask(
            new C_ACTIVITY_PIGGY_BANK_INFO(),
            (S_ACTIVITY_PIGGY_BANK_INFO reply) =>
            {
                if (GeneralInformationManager.GetIOSOpenPay)
                {
                    IsUnlocked = true;
                    BankList.Clear();
                    BankList.AddRange(reply.PiggyBankActivityList);
                    UpdateAvailability();
                    RefreshRedDot();
                    GameEntry.Event.Fire(this, PiggyUpdatePiggyEventArgs.Create(m_CurrentPiggy_Bank ?? new PIGGY_BANK_ACTIVITY_LIST()));
                }
            }
        );

    /// <summary>Opens the piggy bank and shows its content. The server may then offer another one.</summary>
    public void ACTIVITY_PIGGY_BANK_BUY_PRODUCT(int productid, int activityId)
    {
        bool isFree = GameEntry.ConfigTable.Tables.DTProduct[productid].PurchaseType == PurchaseType.FreeType;
        Scope.Claim(
            new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = productid, ActivityId = activityId },
            (S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT _) =>
            {
                if (isFree)
                {
                    PuchaseFinishUpdatePro(true);
                }
                else
                {
                    PaymentManager.Instance.C_PACK_CREATE_ORDER(productid);
                }
            }
        );
    }

    /// <summary>Notes that the player has looked at the piggy bank.</summary>
    public void SetSeen()
    {
        if (Pack is { } pack && m_CurrentPiggy_Bank!.Points >= pack.BaseReward && !IsSeen)
        {
            IsSeen = true;
            RefreshRedDot();
        }
    }

    private void PuchaseFinishUpdatePro(bool isBought)
    {
        if (isBought && m_CurrentPiggy_Bank is { } bank)
        {
            IsSeen = false;
            bank.GearPackId = TimeUtility.JudgeTime(bank.StopUpshiftAt) ? Pack?.NextPack ?? 0 : 0;
            bank.Points = 0;
            RefreshRedDot();
            UpdateAvailability();
            GameEntry.Event.Fire(this, PiggyUpdatePiggyEventArgs.Create(bank));
        }
    }

    private void S_ACTIVITY_PIGGY_BANK_POINTS_PUSH(S_ACTIVITY_PIGGY_BANK_POINTS_PUSH push)
    {
        foreach (var bank in BankList.Where(bank => bank.ActivityId == push.ActivityId))
        {
            bank.Points = push.NewPoints;
            GameEntry.Event.Fire(this, PiggyUpdatePiggyEventArgs.Create(bank));
        }

        RefreshRedDot();
    }

    // Opens or closes the entrance, as time passes and after the last piggy bank was opened.
    private void UpdateAvailability()
    {
        var bank = m_CurrentPiggy_Bank;
        bool isHere = bank != null && Pack != null && !TimeUtility.JudgeTime(bank.StartAt) && TimeUtility.JudgeTime(bank.EndAt);
        bool wasHere = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.PiggyBank);
        if (isHere && !wasHere)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.PiggyBank);
        }
        else if (!isHere && wasHere)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.PiggyBank, isLockEntrance: true, forcedLock: true);
            if (bank != null && !TimeUtility.JudgeTime(bank.EndAt))
            {
                // Asks for the next piggy bank.
                ACTIVITY_PIGGY_BANK_INFO();
            }
        }
    }

    private void RefreshRedDot()
    {
        var root = GameEntry.RedDot.GetOrAddNode(c_RedDot);
        root.ResetValue();
        if (Pack is { } pack && m_CurrentPiggy_Bank is { Points: var points })
        {
            root.GetOrAddChild($"{pack.BaseReward}").ChangeValue(points >= pack.BaseReward && !IsSeen ? 1 : 0);
            root.GetOrAddChild($"{pack.FinalReward}").ChangeValue(points >= pack.FinalReward ? 1 : 0);
        }
    }
}
