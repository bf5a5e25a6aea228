/*
 * Lets the player choose how many baskets to open and hands that amount to the activity. Build
 * lists the possible gifts from the configured reward group and makes a tab per amount. The chosen
 * tab is kept in m_ToggleIndex, from which Refresh and OnBtnOpen derive the amount through
 * CountOf. Refresh runs on opening, on a change of tab, on currency events and as the callback of
 * UseBox.
 */
namespace Vantry.Game;

/// <summary>Opens reward baskets, one or many at once, and shows what one may contain.</summary>
public sealed class OpenMatchSuperElevenBoxForm : UGuiForm
{
    private const int c_Box = (int)CurrencyType.MatchSuperElevenBox;
    private const int c_Amounts = 3;
    private const int c_GiftsPerRow = 5;

    private LinearBox m_Toggles = null!;
    private Text m_TxtBoxNum = null!;
    private TextButton m_BtnOpen = null!;
    private int m_ToggleIndex;

    protected override UINode Build()
    {
        var page = new ScenePage(
            GameResourceMgr.GetResourceName(c_Box),
            Scenery.Parlour with
            {
                Sky = Colors.Rgb(0x7F86CE),
                LowerSky = Colors.Rgb(0xD6CDF4),
                Horizon = Colors.Rgb(0x8E8ACB),
                HorizonHeight = 250,
            },
            720
        )
        {
            MinHeight = 400,
            Close = Close,
        };
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(75, 130, 600),
            Ui.Hero(Ui.Picture(CurrencyType.MatchSuperElevenBox.Picture, 260).Bobbing(6, 1.7f), 3, 250).StandingAt(375, 560)
        );
        var gifts = RewardInfoManager.GetRewardInfoByRewardGroupId(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ElevenBoxReward);
        var grid = Ui.Grid(112, 112, [.. gifts.Select(static gift => UIExtension.Gift(gift, 108, RewardState.Open))]);
        grid.Columns = c_GiftsPerRow;
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtBoxNum).Sized(0, 44),
                grid,
                Ui.Tabs(OnAmount, [.. Enumerable.Range(0, c_Amounts).Select(static i => $"×{CountOf(i)}")]).As(out m_Toggles)
            )
        );
        page.SetButtons(Ui.Button(Texts.Get("Common/Btn/OpenIt"), Theme.Buy, OnBtnOpen).As(out m_BtnOpen).Named("BtnOpen"));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_Toggles.Children[0]).SetSilently(true);
        // The index goes back to 0 along with the toggle, so a form that is opened again doesn't
        // keep an amount that its tabs no longer show.
        OnAmount(0);
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => Refresh());
    }

    /// <summary>
    /// Each tab is ten times the one before: 0, 1 and 2 give 1, 10 and 100. The labels, the colour
    /// and the amount to open all use this, so they agree.
    /// </summary>
    private static int CountOf(int toggle) => (int)MathF.Pow(10, toggle);

    private void OnAmount(int toggle)
    {
        m_ToggleIndex = toggle;
        Refresh();
    }

    private void Refresh()
    {
        int boxes = GameResourceMgr.GetResourceNum(c_Box);
        m_TxtBoxNum.Value = Texts.Get("UI/MatchSuperEleven/BoxLeft", boxes);
        // Only the colour changes, and the button still takes taps, so OnBtnOpen can tell the
        // player what is missing. With 7 baskets, ×1 has the normal colour and ×10 the dull one.
        m_BtnOpen.Color = boxes < CountOf(m_ToggleIndex) ? Theme.Off : Theme.Buy;
    }

    private void OnBtnOpen()
    {
        if (GameResourceMgr.SatisfyResourceNum(c_Box, CountOf(m_ToggleIndex), isShowTip: true))
        {
            // Refresh is passed along so that the count and the colour follow the baskets that
            // were used.
            ActivityMgr.Instance.Get<MatchSuperElevenActivity>().UseBox(CountOf(m_ToggleIndex), Refresh);
        }
    }
}
