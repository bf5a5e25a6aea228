namespace Vantry.Game;

/// <summary>Opens reward baskets, one or many at once, and shows what one may contain.</summary>
public sealed class OpenMatchSuperElevenBoxForm : UGuiForm
{
    private const int c_Box = (int)CurrencyType.MatchSuperElevenBox;
    private const int c_Amounts = 3;
    private const int c_InRow = 5;

    private LinearBox m_Toggles = null!;
    private Text m_TxtBoxNum = null!;
    private FaceButton m_BtnOpen = null!;
    private int m_ToggleIndex;

    protected override UINode Build()
    {
        var place = new Place(GameResourceMgr.GetResourceName(c_Box), Scenery.Parlour with { Sky = Colors.Rgb(0x7F86CE), Low = Colors.Rgb(0xD6CDF4), Far = Colors.Rgb(0x8E8ACB), Depth = 250 }, 720)
        {
            Least = 400, Close = Close
        };
        place.Stage.With(new Rays(Theme.Lamp).Put(75, 130, 600), Ui.Hero(Ui.Picture("Item/Currency/404", 260).Afloat(6, 1.7f), 3, 250).Stand(375, 560));
        var gifts = RewardInfoManager.GetRewardInfoByRewardGroupId(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ElevenBoxReward);
        var grid = Ui.Grid(112, 112, [.. gifts.Select(static gift => UIExtension.Gift(gift, 108, Progress.Open))]);
        grid.Columns = c_InRow;
        place.Lay(Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtBoxNum).Sized(0, 44), grid,
            Ui.Tabs(OnAmount, [.. Enumerable.Range(0, c_Amounts).Select(static i => $"×{CountOf(i)}")]).As(out m_Toggles)));
        place.Act(Ui.Button(Texts.Say("打开"), Theme.Buy, OnBtnOpen).As(out m_BtnOpen).Named("BtnOpen"));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_Toggles.Children[0]).SetSilently(true);
        OnAmount(0);
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => Refresh());
    }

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
        m_BtnOpen.Color = boxes < CountOf(m_ToggleIndex) ? Theme.Off : Theme.Buy;
    }

    private void OnBtnOpen()
    {
        if (GameResourceMgr.SatisfyResourceNum(c_Box, CountOf(m_ToggleIndex), isShowTip: true))
        {
            ActivityMgr.Instance.Get<MatchSuperElevenActivity>().UseBox(CountOf(m_ToggleIndex), Refresh);
        }
    }
}
