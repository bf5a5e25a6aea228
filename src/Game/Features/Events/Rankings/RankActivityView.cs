/*
 * Shows one ranking list at a time, out of those that belong to the activity of the page. UpdateUI
 * collects the lists, builds the tabs and calls ClickToggle, which sets m_Shown and asks the
 * server for the places. ShowUI then turns the reply into the podium, the rows and the player's
 * own row. While an answer is on its way, m_CurServerData can still belong to the former list, so
 * code that uses it together with m_Shown compares their IndexId. Each timer tick renews the
 * countdown and asks again if the player's score has changed.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The page of a ranking: the first three on a podium, the others in a list, and the player's own place.</summary>
public sealed class RankActivityView : ActivityUISubView
{
    private const float c_SheetHeight = 816;
    private const float c_InnerWidth = 682;
    private const float c_TabsHeight = 64;

    private readonly ScenePage m_Page;
    private readonly RankPodium m_Podium = new();
    private readonly ListView m_Adapter;
    private readonly UINode m_Toggles;
    private readonly UINode m_Self;
    private readonly UINode m_CountdownObj;
    private readonly UINode m_ExchangShopObj;
    private readonly Text m_TxtDesc;
    private readonly Text m_TxtScoreName;
    private readonly Text m_TxtCountdown;
    /// <summary>
    /// The rows in the order of the list view: Bind and HeaderOf use the cell index directly as an
    /// index here. Vacant places are included.
    /// </summary>
    private readonly List<RankInfo> m_AllInfos = [];
    /// <summary>
    /// The order is that of the tabs, so the index of a tab is also an index here.
    /// </summary>
    private List<ACTIVITY_RANKING_INFO_ONE> m_AllData = [];
    /// <summary>
    /// The prize bands of the list in m_Shown. ClickToggle sets both together, before it asks for
    /// the places.
    /// </summary>
    private List<RankRewardInfo> m_RankRewardInfos = [];
    private ACTIVITY_RANKING_INFO_ONE? m_Shown;
    /// <summary>
    /// The last reply that was accepted. It stays after a change of tab until the new list's reply
    /// arrives.
    /// </summary>
    private S_ACTIVITY_RANKING_DATA? m_CurServerData;

    // The lists whose winners were shown. They don't come up again when data is refreshed or another tab was looked at.
    private readonly HashSet<string> m_AwardedIndexIds = [];

    public RankActivityView()
    {
        m_Page = Add(new ScenePage(" ", EventScenes.Above(EventScenes.Stage, c_SheetHeight), c_SheetHeight) { Close = CloseForm });
        m_Page.Scene.Add(m_Podium.FromTopLeft(0, 66));
        var time = Ui.Pill(CurrencyType.SpeedUpTime.Picture, TimeUtility.SecondToHHMMSS(TimeUtility.LongSeconds), 40);
        m_TxtCountdown = time.GetInChildren<Text>()!;
        m_CountdownObj = m_Page.Add(time.FromTopLeft(18, 24));
        m_ExchangShopObj = new UINode("Shop", 84, 84).With(
            new RoundButton(CurrencyType.BPExp.Picture, Texts.Get("UI/RankActivity/Shelf"), Theme.Buy)
                .OnClicked(OnBtnShop)
                .Named("BtnShop")
                .Stretched()
        );
        m_Page.Add(
            Ui.Stack(
                    CreateRoundButton("HUD/help", "Common/Rules", OnBtnTips).Named("BtnTips").FromTopLeft(646, 118),
                    CreateRoundButton("MainUI/Function/Task", "UI/RankActivity/Prizes", OnBtnReward)
                        .Named("BtnReward")
                        .FromTopLeft(646, 238),
                    m_ExchangShopObj.FromTopLeft(20, 118)
                )
                .Named("Around")
                .Sized(Screen.DesignSize.X, Screen.DesignSize.Y)
                .AtAnchor(0.5f, 1)
        );
        // HeightOf and Bind both ask HeaderOf, so a row is higher exactly when it shows a header.
        m_Adapter = new ListView(static () => new RankRow(), Bind)
        {
            CellSize = new Vector2(0, RankRow.c_Height),
            Gap = 8,
            ContentPadding = new Padding(4, 4),
            HeightOf = i => RankRow.c_Height + (HeaderOf(i) == "" ? 0 : RankRow.c_HeaderHeight),
        };
        m_Page.Sheet.Add(
            Ui.Column(
                    new UINode("Toggles").As(out m_Toggles).Sized(0, c_TabsHeight),
                    Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtDesc).Sized(0, 54),
                    Ui.Text("", Role.Soft).As(out m_TxtScoreName).Sized(0, 30),
                    m_Adapter.Flexible(),
                    new UINode("Self").As(out m_Self).Sized(0, RankRow.c_Height)
                )
                .FromTopLeft(34, 28, c_InnerWidth, c_SheetHeight - Foot - 44)
        );
    }

    private static RankListActivity Activity => ActivityMgr.Instance.Get<RankListActivity>();
    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    /// <summary>
    /// Null while no list is shown. ShowUI, ShowSelf and Bind rely on it being set, as they work on
    /// the reply for a shown list.
    /// </summary>
    private DRRankConfig? Row => m_Shown == null ? null : GameEntry.ConfigTable.Tables.DTRankConfig[m_Shown.RankId];

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The event comes for other activities too, so it is filtered by the id of this page.
        WhileOpen.Follow<RankListActivityViewUpdateEventArgs>(UpdateUI, e => e.ActivityId == m_ViewParam.ChildActivityId);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            CountDown();
            RefreshOwnScore();
        });
        // The next opening starts without a remembered tab, and the winners of an ended list can
        // be presented again.
        WhileOpen.OnEnd(() =>
        {
            m_Shown = null;
            m_CurServerData = null;
            m_AwardedIndexIds.Clear();
        });
        m_Page.Sign.SetTitle(
            Texts.Get(
                Activity.ActivityInfo?.ActivityDicts.GetValueOrDefault(m_ViewParam.ChildActivityId)?.RankingName ?? "Function/RankActivity"
            )
        );
        // The places arrive later, so what an earlier opening left is cleared before the request
        // goes out.
        m_Podium.Show([]);
        m_AllInfos.Clear();
        m_Adapter.SetCount(0);
        m_Self.DestroyChildren();
        UpdateUI();
    }

    private static Button CreateRoundButton(string picture, string term, Action clicked) =>
        new RoundButton(picture, Texts.Get(term), Theme.Calm).OnClicked(clicked);

    protected override void RefreshView() => UpdateUI();

    // Shows a tab for each list if there are several. The selected tab stays.
    private void UpdateUI()
    {
        // Kept as an id because the entries of m_AllData are replaced below and m_Shown is reset.
        string? chosen = m_Shown?.IndexId;
        m_AllData = [.. Activity.ActivityInfo?.ListsOf(m_ViewParam.ChildActivityId) ?? []];
        m_Shown = null;
        m_Toggles.DestroyChildren();
        m_Toggles.ActiveSelf = m_AllData.Count > 1;
        // With m_Shown null, the timer asks for nothing.
        if (m_AllData.Count == 0)
        {
            return;
        }

        int former = m_AllData.FindIndex(list => list.IndexId == chosen);
        // Prefers the tab that was selected, then the first list with EnterStatus 1, then the
        // first tab. FindIndex gives -1 if nothing matches, which Math.Max turns into 0.
        int first = former >= 0 ? former : Math.Max(0, m_AllData.FindIndex(static list => list.EnterStatus == 1));
        var tabs = m_Toggles.Add(
            Ui.Tabs(
                    ClickToggle,
                    [.. m_AllData.Select(static list => Texts.Get(GameEntry.ConfigTable.Tables.DTRankConfig[list.RankId].KeyName))]
                )
                .Stretched()
        );
        for (int i = 0; i < m_AllData.Count; i++)
        {
            ((UINode)tabs.Children[i]).WithRedDot(-6, -2, Activity.RedDot, $"{m_AllData[i].ActivityId}.{m_AllData[i].RankId}");
        }

        ((Toggle)tabs.Children[first]).SetSilently(true);
        // The tab was marked silently, so the request has to be started here. This also happens
        // for a single list, whose tab is hidden.
        ClickToggle(first);
    }

    private void ClickToggle(int index)
    {
        if (m_AllData.ElementAtOrDefault(index) is not { } list)
        {
            return;
        }

        // A list that can't be entered leaves m_Shown as it is. The player is told how to enter,
        // and the mark goes back to the tab of the list still shown, if there is one.
        if (list.EnterStatus == 0)
        {
            RankListActivity.TellHowToEnter(list);
            if (m_Shown != null && m_Toggles.GetInChildren<LinearBox>() is { } tabs)
            {
                ((Toggle)tabs.Children[m_AllData.IndexOf(m_Shown)]).SetSilently(true);
            }
        }
        else if (Now + 1 < list.CloseAt)
        {
            // Reached only while more than a second is left: with CloseAt at 1000, the last time
            // that passes is 998.
            m_Shown = list;
            m_RankRewardInfos = RankRewardInfo.Of(list.RankId);
            C_ACTIVITY_RANKING_DATA(list.IndexId);
        }
    }

    private void C_ACTIVITY_RANKING_DATA(string indexId) =>
        WhileOpen.Ask(
            new C_ACTIVITY_RANKING_DATA { IndexId = indexId },
            (S_ACTIVITY_RANKING_DATA reply) =>
            {
                // The player may have selected another tab before the answer came.
                if (m_Shown?.IndexId == reply.IndexId)
                {
                    // A smaller number is a better place, so going from 8 to 5 plays the sound.
                    // The ids are compared because places in two different lists say nothing about
                    // a rise.
                    if (m_CurServerData is { } former && former.IndexId == reply.IndexId && reply.Ranking < former.Ranking)
                    {
                        UGuiForm.PlayUISound(SoundId.Rank);
                    }

                    m_CurServerData = reply;
                    // RefreshOwnScore compares this score with the one in the reply. If they
                    // stayed different, each tick would ask the server again.
                    m_Shown.Score = reply.Score;
                    ShowUI(reply);
                }
            }
        );

    /// <summary>
    /// Runs only for a reply that matches m_Shown, so Row isn't null here.
    /// </summary>
    private void ShowUI(S_ACTIVITY_RANKING_DATA data)
    {
        var row = Row!;
        // On its last day the ranking is only shown, and scores don't change any more.
        bool isCounting = Now < data.EndAt;
        m_CountdownObj.ActiveSelf = isCounting;
        m_ExchangShopObj.ActiveSelf = row.Store > 0;
        // This runs at each reply, and the key of the dot depends on the list, so the former dot
        // is removed before a new one is added.
        m_ExchangShopObj.Find("RedPoint")?.Destroy();
        m_ExchangShopObj.WithRedDot(2, 2, Activity.RedDot, $"{m_Shown!.ActivityId}.{m_Shown.RankId}.Exchange");
        CountDown();
        m_TxtDesc.Value = isCounting ? Texts.Get(row.Tips) : Texts.Get("UI/RankActivity/ListStays");
        m_TxtScoreName.Value = Texts.Get(row.ConditionName);
        // Max throws on an empty sequence of numbers, so an empty list gives 0.
        int last = data.UserList.Count == 0 ? 0 : data.UserList.Max(static user => user.Ranking);
        // With a GroupSize the list grows to the last place that is taken: a count of 50 and a
        // last place of 63 give 63. Without one it stays at 50.
        int count = RankRules.PlaceCountOf(row);
        m_AllInfos.Clear();
        m_AllInfos.AddRange(
            RankInfo.AddVacantPlaces(
                data.UserList.Select(static user => new RankInfo
                {
                    Ranking = user.Ranking,
                    UID = user.UserId,
                    NickName = user.NickName,
                    CurrencyCount = user.Score,
                    HeadId = user.HeadId,
                    HeadFrameId = user.HeadFrameId,
                    VipLevel = user.VipLevel,
                    DressIds = user.DressIds.Count > 0 ? [.. user.DressIds.Select(static id => (int)id)] : null,
                }),
                row.GroupSize > 0 ? Math.Max(count, last) : count
            )
        );
        // Done after the vacant places were added, so that these show their prizes too. A place
        // outside the bands gets null.
        m_AllInfos.ForEach(info => info.DRRewardGroup = m_RankRewardInfos.Find(band => band.Has(info.Ranking))?.DRRewardGroup);
        m_Adapter.ShowRowsOf(data.IndexId, m_AllInfos.Count);
        // The number of rows may be the same as before while the players in them have changed, so
        // the cells are filled again.
        m_Adapter.Rebind();
        // Take gives the first three places only because the list is in the order of places. It
        // may hold fewer.
        List<RankInfo> top = [.. m_AllInfos.Take(3)];
        m_Podium.Show(top);
        ShowSelf(data);
        // Add comes last because it also marks the list as shown, and returns false if it was
        // marked already. Tested earlier, it would mark a list that is still running or has no
        // player among its first three.
        if (Now >= data.EndAt && top.Exists(static info => info.UID > 0) && m_AwardedIndexIds.Add(data.IndexId))
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.GeneralTopAwardingForm,
                new GeneralTopAwardingFormParam(
                    "Activity/RankList/Small/rvst_zzpm_bg_1",
                    Texts.Get("UI/RankActivity/Top3", Texts.Get(row.KeyName)),
                    EventScenes.Stage,
                    top
                )
            );
        }
    }

    /// <summary>
    /// Builds the player's row from the reply and the local user data, so it appears even if the
    /// player isn't in the list. The prize is looked up by both place and score, and only for a
    /// place above 0.
    /// </summary>
    private void ShowSelf(S_ACTIVITY_RANKING_DATA data)
    {
        var player = UserDataManager.Instance;
        m_Self.DestroyChildren();
        m_Self.Add(
            new RankRow()
                .Show(
                    new RankInfo
                    {
                        Ranking = data.Ranking,
                        UID = player.GetUserId(),
                        NickName = player.GetDisplayName(),
                        HeadId = player.GetHeadId(),
                        HeadFrameId = player.GetHeadFrameId(),
                        VipLevel = player.UserPrivilegeVipLevel,
                        DRRewardGroup =
                            data.Ranking > 0
                                ? RankRules.PrizeOf(GameEntry.ConfigTable.Tables, m_Shown!.RankId, data.Ranking, data.Score)?.RewardItem_Ref
                                : null,
                    },
                    Row!.ConditionIcon,
                    $"{data.Score}",
                    isOwn: true
                )
                .Stretched()
        );
    }

    private void Bind(UINode cell, int index)
    {
        var info = m_AllInfos[index];
        // Zero if the place has no band. It is passed on only for the first three places and for
        // rows with a header.
        int neededScore = m_RankRewardInfos.Find(band => band.Has(info.Ranking))?.NeedPoint ?? 0;
        string header = HeaderOf(index);
        ((RankRow)cell).Show(
            info,
            Row!.ConditionIcon,
            GameUtility.ConversionUnitOfQuantity(info.CurrencyCount, 5),
            header,
            info.UID == UserDataManager.Instance.GetUserId(),
            info.Ranking <= 3 || header != "" ? neededScore : 0
        );
    }

    // A header marks the first place of a group that needs a score, and the first place without a prize.
    private string HeaderOf(int index)
    {
        // An index outside the list counts as place 0 instead of throwing.
        int place = m_AllInfos.ElementAtOrDefault(index)?.Ranking ?? 0;
        var band = m_RankRewardInfos.Find(band => band.Has(place));
        // If the last band ends at place 50, place 51 gets this header. Place 52 gets none,
        // because 51 has no band either.
        if (band == null)
        {
            return m_RankRewardInfos.Exists(band => band.Has(place - 1)) ? Texts.Get("UI/RankActivity/NoMorePrizes") : "";
        }

        // For a band from 11 to 20 that needs a score, place 11 has the header and 12 to 20 have
        // none. The first three places never have one, as Bind hands their score to the row
        // itself.
        if (place <= 3 || band.NeedPoint == 0 || band.First != place)
        {
            return "";
        }

        // A band of one place names that place, a wider one its first and last.
        return band.First == band.Last
            ? Texts.Get("UI/RankActivity/RankCondition", place)
            : Texts.Get("UI/RankActivity/RankCondition1", place, band.Last);
    }

    private void CountDown()
    {
        // Before the first reply there is no end time to count to.
        if (m_CurServerData is { } data && Now < data.EndAt)
        {
            m_TxtCountdown.Value = TimeUtility.FormatNowLeftTime_DayCh(data.EndAt);
        }
    }

    // Reloads the list when the player's score has changed.
    private void RefreshOwnScore()
    {
        // After a change of tab the last reply still belongs to the former list, whose score would
        // nearly always differ. The ids have to match before the scores are compared.
        if (m_Shown is { } list && m_CurServerData is { } data && data.IndexId == list.IndexId && data.Score != list.Score)
        {
            C_ACTIVITY_RANKING_DATA(list.IndexId);
        }
    }

    private void OnBtnTips() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.RuleTipForm,
            new RuleTipFormParam
            {
                BGPath = "Activity/RankList/Big/rvst_sm",
                DescList = [.. Enumerable.Range(1, 3).Select(static i => Texts.Get($"UI/RankActivity/GetPower/Rules/{i}"))],
                RuleDescKey = Row?.RuleDesc ?? "",
            }
        );

    private void OnBtnReward()
    {
        // The form needs the player's place, so the button does nothing until a reply has come.
        if (m_CurServerData is { } data)
        {
            GameEntry.UI.OpenUIForm(UIFormId.RankRewardForm, new RankRewardFormParam(m_RankRewardInfos, data.Ranking));
        }
    }

    private void OnBtnShop()
    {
        // Type and row are captured here, so the shop that opens belongs to the list shown at the
        // click, even if another tab is selected before the answer.
        if (Row is { Store: > 0, Store_Ref.Type: var type } row)
        {
            ExchangeMgr.Instance.C_GET_STORE_SHOP(
                type,
                () =>
                {
                    // The page may have been closed by the time the answer arrives, and the shop
                    // may not be found.
                    if (Available && ExchangeMgr.Instance.GetShopInfoByShopId(type, row.Store) is { } shop)
                    {
                        GameEntry.UI.OpenUIForm(
                            UIFormId.ExchangeShopForm,
                            new ExchangeShopFormParam
                            {
                                StoreInfos = [ExchangeShopInfo.Of(shop)],
                                OnBuy = static (id, count, _) => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(id, count),
                                OnClose = static () => Activity.UpdateDot(null),
                            }
                        );
                    }
                }
            );
        }
    }
}
