using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>The gifts between the player and a friend, and the intimacy that they raise.</summary>
public sealed partial class FriendGiftForm : UGuiForm
{
    private const float c_SheetHeight = 760;
    private const float c_EffectTime = 2;
    private const int c_Give = 0;
    private const int c_Buy = 1;
    private const int c_Rewards = 2;

    private readonly UIEntityAnchoring m_SelfDressContainer = new();
    private readonly UIEntityAnchoring m_FriendDressContainer = new();
    private readonly FriendIntimacyLevelTag levelTag = new();
    private readonly Bar IntimacyProgressImg = new(Theme.Quality[4]);
    private ScenePage m_ScenePage = null!;
    private LinearBox m_Tabs = null!;
    private UINode[][] m_Pages = [];
    private int m_Page;
    private FriendGiftFormParam param = null!;

    private static FriendManager Friends => FriendManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private USER_DETAIL_INFO dInfo => param.dInfo;

    protected override UINode Build()
    {
        m_ScenePage = new ScenePage(Texts.Get("UI/Friends/Gifts"), SocialPlaces.Porch.Stretched(0, c_SheetHeight - 70), c_SheetHeight)
        {
            MinHeight = 430,
            MaxZoom = 1.2f,
            Close = Close,
        };
        m_ScenePage.Scene.With(
            m_SelfDressContainer.Sized(260).StandingAt(212, 486),
            m_FriendDressContainer.Sized(260).StandingAt(538, 486)
        );
        m_ScenePage.Add(
            new RoundButton(CurrencyType.MainPlotCoin.Picture, Texts.Get("UI/Friends/GiftsReceived"), Theme.Calm)
                .OnClicked(FriendManager.OpenGiftLog)
                .AtAnchor(1, 1, -48, -120)
        );
        m_Tabs = m_ScenePage.AddTabs(
            0,
            ShowPage,
            ("Friends/Gift/1", Texts.Get("UI/Friends/Give")),
            (CurrencyType.FriendsCoin.Picture, Texts.Get("UI/Friends/BuyGift")),
            ("Friends/Gift/5", Texts.Get("UI/Friends/Closeness"))
        );
        m_ExchangeItemContainer.Columns = 3;
        m_ExchangeItemContainer.MainAlign = Align.Center;
        m_Pages =
        [
            BuildGiving(),
            [Ui.Scroll(m_ExchangeItemContainer).Flexible()],
            [m_progressImg, Ui.Scroll(m_rewardItmeContent).Flexible()],
        ];
        m_ScenePage.SetContent(
            Ui.Column(Ui.Row(levelTag.Sized(310, 38), IntimacyProgressImg.Sized(0, 32).Flexible()).Sized(0, 44))
                .With([.. m_Pages.SelectMany(static page => page)])
        );
        return m_ScenePage;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        param = (FriendGiftFormParam)userData!;
        int tab =
            param.page == 1 ? c_Rewards
            : param.tag == 1 ? c_Buy
            : c_Give;
        for (int i = 0; i < m_Tabs.ChildCount; i++)
        {
            ((Toggle)m_Tabs.Children[i]).SetSilently(i == tab);
        }

        m_Owned.Clear();
        m_IsCounted = false;
        ShowPage(tab);
        Show();
        ShowPlayer(m_SelfDressContainer, [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values]);
        ShowPlayer(m_FriendDressContainer, [.. dInfo.DressIds.Select(static id => (int)id)]);
        CountGifts();
        Follow<GainsAppliedEventArgs>(CountGifts);
        Follow<FriendGiftLogEventArgs>(Refresh);
        Follow<GameTimerNewDayEventArgs>(Refresh);
        Follow<WebSocketConnectSuccessEventArgs>(() =>
        {
            // The selected gifts may have been given before the connection broke.
            m_Selected.Clear();
            CountGifts();
            Refresh();
        });
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam((UINode)m_Tabs.Children[c_Rewards], $"IntimacyLevel.{dInfo.UserId}")
            {
                StartNode = Friends.StartNode,
                Corner = new Vector2(-4, -8),
            }
        );
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_SelfDressContainer.Clear();
        m_FriendDressContainer.Clear();
        base.OnClose(isShutdown, userData);
    }

    private static void ShowPlayer(UIEntityAnchoring place, IReadOnlyCollection<int> parts) =>
        place.Show(Tables.DTGlobalConstant.Data.PlayerRoleId, role => RoleMgr.Instance.UpdateUIPlayerRole(role, parts, isHaveBase: true));

    private void ShowPage(int page)
    {
        m_Page = page;
        for (int i = 0; i < m_Pages.Length; i++)
        {
            foreach (var part in m_Pages[i])
            {
                part.ActiveSelf = i == page;
            }
        }

        ShowGifts();
    }

    private void Show()
    {
        levelTag.InitTag(dInfo.IntimacyLevel, dInfo.UserId);
        int level = dInfo.IntimacyLevel;
        int from = Tables.DTIntimacyLevel.GetOrDefault(level)?.IntimacyCount ?? 0;
        int gained = dInfo.Intimacy - from;
        int needed = (Tables.DTIntimacyLevel.GetOrDefault(level + 1)?.IntimacyCount ?? from) - from;
        if (needed > 0)
        {
            IntimacyProgressImg.FillAmount = (float)gained / needed;
            IntimacyProgressImg.Caption = $"{gained}/{needed}";
        }
        else
        {
            IntimacyProgressImg.FillAmount = 1;
            IntimacyProgressImg.Caption = Texts.Get("UI/LevelExplain/LevelMax");
        }

        ShowGifts();
        ShowExchange();
        ShowRewards();
    }

    // Reloads the friend's data after a gift and on a new day. The record is updated in place, since the form that opened this one shows it
    // too.
    private void Refresh() =>
        Friends.C_USER_DETAIL_INFO(
            dInfo.UserId,
            info =>
            {
                if (Available && info.UserId == dInfo.UserId)
                {
                    dInfo.IntimacyLevelReward.Clear();
                    dInfo.DressIds.Clear();
                    dInfo.ShowElfConfigIds.Clear();
                    dInfo.MergeFrom(info);
                    dInfo.GiftCount = info.GiftCount;
                    dInfo.Intimacy = info.Intimacy;
                    Show();
                }
            }
        );

    private void IntimacyAdd(USER_DETAIL_INFO friend, int newIntimacy)
    {
        int gain = newIntimacy - friend.Intimacy;
        friend.Intimacy = newIntimacy;
        friend.IntimacyLevel = FriendRules.LevelOf(Tables, newIntimacy).ID;
        // The answer may come when the page of somebody else is open.
        if (!Available || friend != dInfo)
        {
            return;
        }

        Show();
        Effects.PlayInForm("Friends/CloserEff", m_ScenePage.Scene, new Vector2(0, 330));
        var number = m_ScenePage.Scene.Add(
            Ui.OutlinedText($"+{gain}", 54, Theme.Quality[4].Darken(0.5f)).Sized(300, 70).CenteredAt(375, 330)
        );
        WhileOpen.Tween(0, 90, 1, up => number.CenteredAt(375, 330 - up)).SetEase(Eases.OutQuad);
        WhileOpen.Delay(c_EffectTime, number.Destroy);
        WhileOpen.OnEnd(number.Destroy);
    }
}
