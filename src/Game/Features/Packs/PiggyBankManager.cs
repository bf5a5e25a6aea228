using Activity;
using CommonMap;

namespace Vantry.Game;

/// <summary>The pig that saves a little of everything, until it is opened.</summary>
public sealed class PiggyBankManager : MonoSingLeton<PiggyBankManager>
{
    private const string c_Node = nameof(GameFunctionType.PiggyBank);

    public List<PIGGY_BANK_ACTIVITY_LIST> BankList { get; } = [];

    public PIGGY_BANK_ACTIVITY_LIST? m_CurrentPiggy_Bank => BankList.FirstOrDefault();

    /// <summary>Of the pig that is fed now; none when there isn't one.</summary>
    public DRPiggyBankPack? Pack => GameEntry.ConfigTable.Tables.DTPiggyBankPack.GetOrDefault(m_CurrentPiggy_Bank?.GearPackId ?? 0);

    public bool IsUnlocked { get; private set; }

    // The player has seen that this one can be opened.
    private bool IsSeen
    {
        get => DataFolder.Prefs.GetInt(SeenKey) == 1;
        set => DataFolder.Prefs.Set(SeenKey, value ? 1 : 0);
    }

    private string SeenKey => $"PiggyBank{UserDataManager.Instance.GetUserId()}{m_CurrentPiggy_Bank?.GearPackId}BaseReward";

    public override void Init()
    {
        Scope.Handle<S_ACTIVITY_PIGGY_BANK_POINTS_PUSH>(S_ACTIVITY_PIGGY_BANK_POINTS_PUSH);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => ComeAndGo());
        // It may have been paid before this login.
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => PuchaseFinishUpdatePro(args.Clean.ProductId == m_CurrentPiggy_Bank?.GearPackId));
    }

    public void Initialization()
    {
        IsUnlocked = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.PiggyBank);
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.PiggyBank, ACTIVITY_PIGGY_BANK_INFO, Scope);
    }

    public void ACTIVITY_PIGGY_BANK_INFO() => Scope.Ask(new C_ACTIVITY_PIGGY_BANK_INFO(), (S_ACTIVITY_PIGGY_BANK_INFO reply) =>
    {
        if (GeneralInformationManager.GetIOSOpenPay)
        {
            IsUnlocked = true;
            BankList.Clear();
            BankList.AddRange(reply.PiggyBankActivityList);
            ComeAndGo();
            RefreshRedDot();
        }
    });

    /// <summary>Opens the pig. What it held is shown; then another comes, or none.</summary>
    public void ACTIVITY_PIGGY_BANK_BUY_PRODUCT(int productid, int activityId)
    {
        bool isFree = GameEntry.ConfigTable.Tables.DTProduct[productid].PurchaseType == PurchaseType.FreeType;
        Scope.Claim(new C_ACTIVITY_PIGGY_BANK_BUY_PRODUCT { ProductId = productid, ActivityId = activityId }, (S_ACTIVITY_PIGGY_BANK_BUY_PRODUCT _) =>
        {
            if (isFree)
            {
                PuchaseFinishUpdatePro(true);
            }
            else
            {
                PaymentManager.Instance.C_PACK_CREATE_ORDER(productid);
            }
        });
    }

    /// <summary>The player looks at it.</summary>
    public void Look()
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
            (bank.GearPackId, bank.Points) = (TimeUtility.JudgeTime(bank.StopUpshiftAt) ? Pack?.NextPack ?? 0 : 0, 0);
            RefreshRedDot();
            ComeAndGo();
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

    // By the clock, and when the last one was opened.
    private void ComeAndGo()
    {
        if (m_CurrentPiggy_Bank is not { } bank)
        {
            return;
        }
        bool isHere = Pack != null && !TimeUtility.JudgeTime(bank.StartAt) && TimeUtility.JudgeTime(bank.EndAt),
            wasHere = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.PiggyBank);
        if (isHere && !wasHere)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.PiggyBank);
        }
        else if (!isHere && wasHere)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.PiggyBank, true, true);
            if (!TimeUtility.JudgeTime(bank.EndAt))
            {
                // The next one.
                ACTIVITY_PIGGY_BANK_INFO();
            }
        }
    }

    private void RefreshRedDot()
    {
        var root = GameEntry.RedDot.GetOrAddNode(c_Node).AsNews();
        root.ResetValue();
        if (Pack is { } pack && m_CurrentPiggy_Bank is { Points: var points })
        {
            root.GetOrAddChild($"{pack.BaseReward}").ChangeValue(points >= pack.BaseReward && !IsSeen ? 1 : 0);
            root.GetOrAddChild($"{pack.FinalReward}").ChangeValue(points >= pack.FinalReward ? 1 : 0);
        }
    }
}
