/*
 * Shows the fourteen-day sign-in as a grid of day cards with one button below for taking rewards.
 * The constructor makes empty holders, OnOpen fills in the backdrop, the texts and the time, and
 * RefreshView rebuilds the cards from ActivityInfo. Cards and states are paired by index, so row i
 * of drDaysSignIns must belong to entry i of model. The button and a tap on a day both end in
 * OnBtnReceive, which leaves the request to RegularSignInMgr.
 */
namespace Vantry.Game;

/// <summary>The page of the fourteen-day sign-in. The last day is twice as wide as the others.</summary>
public sealed class FourteenDaysSignInView : ActivityUISubView
{
    private const float c_SheetHeight = 644 + Foot;
    private const float c_Width = 124;
    private const float c_Height = 158;
    /// <summary>
    /// The steps are the card's size plus a gap: 134 - 124 leaves 10 across, and 170 - 158 leaves
    /// 12 down.
    /// </summary>
    private const float c_StepX = 134;
    private const float c_StepY = 170;
    private const int c_Columns = 5;

    private readonly UINode m_Img_BG;
    private readonly UINode m_Days;
    private readonly UINode m_Speech;
    private readonly UINode timeParent;
    private readonly Image Img_BGName;
    private readonly TextButton m_BtnReceive;

    public FourteenDaysSignInView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/FourteenDaysSignIn"), new UINode("BG").As(out m_Img_BG).Stretched(), c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.Scene.With(
            new UINode("Speech").As(out m_Speech).FromTopLeft(430, 148, 300, 96),
            new Image().As(out Img_BGName).FromTopLeft(22, 112, 130, 130)
        );
        page.Add(new UINode("Time").As(out timeParent).FromTopLeft(215, 92, 320, 40));
        page.Sheet.With(
            new UINode("Days").As(out m_Days).FromTopLeft(44, 30, 660, 510),
            Ui.Button(Texts.Get("Common/Btn/Receive"), Theme.Buy, OnBtnReceive).As(out m_BtnReceive).FromTopLeft(165, 548, 420, 80)
        );
    }

    private static FourteenDaysSignInActivity Activity => ActivityMgr.Instance.Get<FourteenDaysSignInActivity>();
    /// <summary>
    /// One unlocked day that isn't taken is enough. Without data the comparison with true gives
    /// false.
    /// </summary>
    private static bool CanReceive =>
        Activity.ActivityInfo?.model.Exists(static day => day is { UnlockStatus: SignInState.Open, ReceiveStatus: 0 }) == true;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshView();
        if (Activity.ActivityInfo is { } info)
        {
            // The holders outlive one opening, so their old content is removed before the new is
            // added.
            m_Img_BG.DestroyChildren();
            m_Img_BG.Add(EventScenes.Above(info.fourteenBackdrop, c_SheetHeight));
            Img_BGName.Sprite = Sprites.Get(info.fourteenTitleContent);
            m_Speech.DestroyChildren();
            m_Speech.Add(Ui.SpeechBubble(info.fourteenDeputyTitleContent, 300, 96));
            // The callback puts the time view into its holder once the view exists.
            WhileOpen.OpenUISubView(
                UISubViewId.CommonTimeView,
                new CommonTimeViewParam(info.EndTime, view => view.AttachToParent(timeParent))
            );
        }
    }

    private static void OnBtnReceive() => RegularSignInMgr.Instance.Notify_C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD();

    private static void OnBtnClick(int index, CommonRewardInfo gift)
    {
        // An untaken day asks CanReceive about all days, not just the tapped one, because the
        // request names no day. A taken day, or one without an entry, goes on to the item's
        // details.
        if (Activity.ActivityInfo?.model.ElementAtOrDefault(index) is { ReceiveStatus: 0 })
        {
            if (CanReceive)
            {
                OnBtnReceive();
            }
            else
            {
                TipsForm.ShowMessage(Texts.Get("UI/SevenDaysTask/CurrentTabUnlock"));
            }
        }
        else if (gift.configId != GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.ItemAccessForm,
                new ItemAccessFormParam(
                    gift.configId,
                    ItemAccessManager.Instance.GetMode(gift.configId, 0, needChackChest: false),
                    RewardNum: gift.Count
                )
            );
        }
    }

    protected override void RefreshView()
    {
        if (Activity.ActivityInfo is not { } info)
        {
            return;
        }

        m_Days.DestroyChildren();
        m_BtnReceive.ActiveSelf = CanReceive;
        for (int i = 0; i < info.drDaysSignIns.Count; i++)
        {
            // The handler needs its own copy: a for loop has a single i, which would hold the
            // final count by the time of a tap.
            int index = i;
            // The card shows only the first reward of the row, so the reward group must not be
            // empty.
            var gift = RewardInfoManager.GetRewardInfoByRewardGroupIdList(info.drDaysSignIns[i].RewardItem)[0];
            // Taken is tested before unlocked, so a day that is both shows as claimed. A day
            // without an entry matches neither and is locked.
            var progress = info.model.ElementAtOrDefault(i) switch
            {
                { ReceiveStatus: not 0 } => RewardState.Claimed,
                { UnlockStatus: SignInState.Open } => RewardState.Claimable,
                _ => RewardState.Locked,
            };
            bool isLast = i == info.drDaysSignIns.Count - 1;
            // For the last of 14 days, i = 13 gives column 3 and row 2, so x = 402 and y = 340.
            // Its width of 258 then ends at 660, the width of m_Days.
            var day = m_Days.Add(
                new Button("Day").FromTopLeft(
                    i % c_Columns * c_StepX,
                    i / c_Columns * c_StepY,
                    isLast ? c_Width + c_StepX : c_Width,
                    c_Height
                )
            );
            day.Clicked += () => OnBtnClick(index, gift);
            var picture = UIExtension.Gift(gift, isLast ? 118 : 94, progress);
            // Taps go to the whole day, not only to its picture.
            picture.GetInChildren<Slot>()!.IsPressTarget = false;
            var words = Ui.Text(Texts.Get("Common/DaysCount", i + 1), isLast ? Role.Heading : Role.Note, 0.5f);
            day.With(
                Ui.Card(progress == RewardState.Claimable || isLast).Stretched(),
                isLast ? words.FromTopLeft(134, 56, 118, 44) : words.FromTopLeft(4, 8, c_Width - 8, 30),
                isLast ? picture.FromTopLeft(14, 20) : picture.FromTopLeft(15, 48)
            );
        }
    }
}
