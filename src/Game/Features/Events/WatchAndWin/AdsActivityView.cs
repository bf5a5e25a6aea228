/*
 * Shows the state of AdsActivity as a row of daily gifts, a row of lamps for the adverts, a bar
 * and one of several buttons. The constructor builds the fixed parts, and RefreshView rebuilds the
 * gifts and lamps from the current info each time the page opens or the update event fires. The
 * page holds no state of the activity itself: taps go to WatchAdvert and ReceiveReward, and their
 * results return through the event.
 */
namespace Vantry.Game;

/// <summary>The page of the adverts: a television, and the reward of each day.</summary>
public sealed class AdsActivityView : ActivityUISubView
{
    private readonly UINode m_Days;
    private readonly UINode m_Lamps;
    private readonly Bar m_ImgProgress;
    private readonly TextButton m_BtnAds;
    private readonly TextButton m_BtnReceive;
    private readonly TextButton m_BtnReceived;

    /// <summary>
    /// The buttons bind to the activity's methods right here, so the activity must be available
    /// before the page is built.
    /// </summary>
    public AdsActivityView()
    {
        var page = Add(
            new ScenePage(
                Texts.Get("Function/AdsActivity"),
                Scenery.Parlour with
                {
                    Sky = Colors.Rgb(0x9A8FD0),
                    LowerSky = Colors.Rgb(0xF3D6DE),
                    Horizon = Colors.Rgb(0xA79AD6),
                    HorizonHeight = 300,
                },
                566 + Foot
            )
            {
                Close = CloseForm,
            }
        );
        // The order is the depth: the picnic and the first elf come after Back and before Front,
        // so they appear inside the television. Back and Front need the same rectangle, because
        // both work out the glass from it.
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(75, 40, 600),
            new Surface("Back", AdvertSurfaces.Back).FromTopLeft(160, 116, 430, 372),
            Ui.Picture("PackImg/MainImg/Picnic", 110).StandingAt(436, 438),
            new ElfView(Species.Shellaby, ElfBody.Cute, 206).StandingAt(306, 446),
            new Surface("Front", AdvertSurfaces.Front, 10) { Color = Theme.Title }.FromTopLeft(160, 116, 430, 372),
            new ElfView(Species.Honeybop, ElfBody.Idle, 180).StandingAt(92, 606),
            new ElfView(Species.Finnikin, ElfBody.Cute, 180).StandingAt(660, 606),
            Ui.SpeechBubble(Texts.Get("UI/AdsActivity/JamAgain"), 250, 84, 1).FromTopLeft(196, 506)
        );
        m_ImgProgress = new Bar(Theme.Go);
        // The three buttons share one place, and RefreshView decides which is active.
        page.Sheet.With(
            new UINode("Days").As(out m_Days).FromTopLeft(26, 32, 698, 150),
            Ui.Text(Texts.Get("UI/AdsActivity/Tips1", AdsActivityInfo.RequiredAdverts), Role.Soft, 0.5f).FromTopLeft(30, 196, 690, 32),
            Ui.Row().As(out LinearBox lamps).FromTopLeft(95, 240, 560, 96),
            m_ImgProgress.FromTopLeft(95, 346, 560, 32),
            Ui.Button(Texts.Get("UI/AdsActivity/WatchNext"), Theme.Go, Activity.WatchAdvert, AdMgr.Sign)
                .As(out m_BtnAds)
                .FromTopLeft(165, 398, 420, 90),
            Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, Activity.ReceiveReward)
                .As(out m_BtnReceive)
                .FromTopLeft(165, 398, 420, 90),
            Ui.Button(Texts.Get("Common/MoreTomorrow"), Theme.Stone).As(out m_BtnReceived).FromTopLeft(165, 398, 420, 90)
        );
        // The local has the type LinearBox, which MainAlign needs; the field only has to add and
        // remove children.
        m_Lamps = lamps;
        lamps.MainAlign = Align.Center;
        m_BtnReceived.IsEnabled = false;
    }

    private static AdsActivity Activity => ActivityMgr.Instance.Get<AdsActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Follow<AdsActivityUpdateEventArgs>(RefreshView);
        RefreshView();
    }

    protected override void RefreshView()
    {
        var info = Activity.ActivityInfo!;
        // The gifts are made anew on each refresh; without this, they would pile up on the old
        // ones.
        m_Days.DestroyChildren();
        foreach (var (i, row) in GameEntry.ConfigTable.Tables.DTAdsActivity.DataList.Index())
        {
            // On day 3 with the reward taken, rows 1 to 3 are Claimed and the later ones Locked.
            // Before that, row 3 is Open until enough adverts are watched, then Claimable.
            var progress =
                row.ID < info.Day || row.ID == info.Day && info.IsReceived ? RewardState.Claimed
                : row.ID > info.Day ? RewardState.Locked
                : info.CanReceive ? RewardState.Claimable
                : RewardState.Open;
            // A step of 101 fits seven gifts of 92 into the width of 698, as 6 * 101 + 92 = 698.
            // The label is 100 wide and starts 4 further left, which centres it over its gift.
            m_Days.With(
                Ui.Text(Texts.Get("Common/DaysCount", row.ID), row.ID == info.Day ? Role.Note : Role.Tiny, 0.5f)
                    .FromTopLeft(i * 101 - 4, 0, 100, 28),
                new GiftTap(
                    RewardInfoManager.GetRewardInfoByRewardGroupId(row.Reward)[0],
                    92,
                    progress,
                    Activity.ReceiveReward
                ).FromTopLeft(i * 101, 34, 92)
            );
        }

        m_Lamps.DestroyChildren();
        for (int i = 0; i < AdsActivityInfo.RequiredAdverts; i++)
        {
            var lamp = m_Lamps.Add(Ui.Box(92, 92, Ui.Picture("Activity/Icon/AdsActivity", 84).AtAnchor(0.5f, 0.5f)));
            // With 2 of 5 adverts watched, the first two lamps are bright and ticked, and the
            // other three are faded.
            lamp.Alpha = i < info.AdsNum ? 1 : 0.45f;
            if (i < info.AdsNum)
            {
                lamp.Add(Ui.Tick(36).AtAnchor(1, 0, 4));
            }
        }

        m_ImgProgress.FillAmount = info.Progress;
        m_ImgProgress.Caption = $"{info.AdsNum}/{AdsActivityInfo.RequiredAdverts}";
        // Goes by the count alone, whereas the next button also needs the reward to be untaken.
        m_BtnAds.ActiveSelf = info.Progress < 1;
        m_BtnReceive.ActiveSelf = info.CanReceive;
        m_BtnReceived.ActiveSelf = info.IsReceived;
    }
}
