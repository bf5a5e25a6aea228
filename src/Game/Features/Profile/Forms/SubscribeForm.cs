/*
 * Lists the news columns with a subscribe button each, and offers a reward once none is left to
 * accept. Each reply to a subscription request goes through OnAccepted, which works out the
 * columns still missing and passes the result to the items. RefreshReward then shows exactly one
 * of three nodes, chosen from the number of missing columns and from m_IsGot. The first accepted
 * subscription also opens SubscribePopForm, a plain message with a button to close it.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>Chooses the news that the player receives every day. Players who subscribe to everything get a reward.</summary>
public sealed class SubscribeForm : UGuiForm
{
    /// <summary>
    /// Upper limit for the number of ids that the button for all columns sends in one request.
    /// </summary>
    private const int c_MaxAtOnce = 3;

    /// <summary>
    /// Matched by position with NewsRules.Columns, which must have at least as many ids as there
    /// are items here. A change of order in one needs the same change in the other, or a picture
    /// ends up beside the wrong texts.
    /// </summary>
    private readonly List<SubscribeItem> itemList = [new("News/sky"), new("News/lost"), new("News/soup")];
    private readonly UIEntityAnchoring itemParent = new();
    private readonly UIEntityAnchoring itemParent_1 = new();
    /// <summary>
    /// The columns missing from the latest reply, in the order of NewsRules.Columns. It decides
    /// both what to request and which reward node is visible.
    /// </summary>
    private readonly List<string> m_notAcceptID = [];
    private UINode subscribeAllBtn = null!;
    private UINode rewardBtn = null!;
    private UINode isGotObj = null!;
    private Text rewardCount = null!;
    private Text rewardCount_1 = null!;
    private bool m_IsFirst;
    private bool m_IsGot;

    private static UserDataManager Player => UserDataManager.Instance;

    protected override UINode Build()
    {
        var presents = Ui.Card(true)
            .Sized(0, 132)
            .With(
                Ui.Row(
                        Ui.Paragraph(Texts.Get("UI/Subscribe/Present"), Role.Note).Flexible(),
                        Present(itemParent, Ui.Text("", Role.Label, 0.5f).As(out rewardCount)),
                        Present(itemParent_1, Ui.Text("", Role.Label, 0.5f).As(out rewardCount_1))
                    )
                    .Stretched(22, 8, 22, 8)
            );
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Subscribe/Title"),
                    680,
                    710,
                    Ui.Column(
                        Ui.Column([.. itemList]),
                        presents,
                        Ui.Box(0, 4),
                        Ui.Stack(
                                Ui.Button(Texts.Get("UI/Subscribe/All"), Theme.Go, AllSubscribeOnClick).As(out subscribeAllBtn).Stretched(),
                                Ui.Button(Texts.Get("UI/Subscribe/Take"), Theme.Buy, GetReward).As(out rewardBtn).Stretched(),
                                Ui.Text(Texts.Get("UI/Subscribe/Got"), Role.Soft, 0.5f).As(out isGotObj).Stretched()
                            )
                            .Sized(0, 76)
                    ),
                    Close
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        for (int i = 0; i < itemList.Count; i++)
        {
            // Declared inside the loop, so each callback keeps its own id and requests that column
            // alone.
            string id = NewsRules.Columns[i];
            itemList[i].InitItem(id, () => Player.C_USER_WECHAT_SUBSCRIBE_AUTH([id], OnAccepted));
        }

        InitReward();
        RefreshReward();
        // The two flags arrive later than the first refresh, so the reward nodes are worked out
        // again here.
        Player.C_WECHAT_DATA(reply =>
        {
            m_IsFirst = reply.IsFirstOpenSubscribe;
            m_IsGot = reply.IsGetAllSubscribeReward;
            RefreshReward();
        });
        // Requests no column by name. The reply still runs through OnAccepted and so marks the
        // columns that are already accepted.
        Player.C_USER_WECHAT_SUBSCRIBE_AUTH([], OnAccepted);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        itemParent.Clear();
        itemParent_1.Clear();
        base.OnClose(isShutdown, userData);
    }

    private static UINode Present(UIEntityAnchoring place, Text count) =>
        Ui.Box(104, 112, place.Sized(84, 84).AtAnchor(0.5f, 1), count.Sized(104, 30).AtAnchor(0.5f, 0));

    private void InitReward()
    {
        var tables = GameEntry.ConfigTable.Tables;
        var rewards = tables.DTRewardGroup[tables.DTGlobalConstant.Data.SubscribeReward].RewardList;
        // Only the first choice of the first and of the last reward entry is shown. Entries in
        // between do not appear, and with a single entry both places show the same item.
        Show(itemParent, rewardCount, rewards[0][0]);
        Show(itemParent_1, rewardCount_1, rewards[^1][0]);

        static void Show(UIEntityAnchoring place, Text count, ItemChanceReward reward)
        {
            place.Show(reward.ID);
            count.Value = $"+{reward.Num}";
        }
    }

    private void OnAccepted(S_USER_WECHAT_SUBSCRIBE_AUTH reply)
    {
        // A reply can come in after the player has left, so it is dropped before it touches any
        // node.
        if (!Available)
        {
            return;
        }

        m_notAcceptID.Clear();
        // With columns A, B and C and a reply that lists only B, this leaves A and C. Clearing
        // first makes the list mirror the latest reply instead of growing.
        m_notAcceptID.AddRange(NewsRules.Columns.Except(reply.TemplateIds));
        // Compares by templateID, which InitItem has set earlier in OnOpen, before the first
        // request goes out.
        itemList.ForEach(item => item.SetGotState(!m_notAcceptID.Contains(item.templateID)));
        RefreshReward();
        if (m_IsFirst && reply.TemplateIds.Count > 0)
        {
            // Cleared at once, so that the next reply does not open the message again.
            m_IsFirst = false;
            Player.C_UPDATE_FIRST_OPEN_SUBSCRIBE();
            GameEntry.UI.OpenUIForm(UIFormId.SubscribePopForm);
        }
    }

    private void RefreshReward()
    {
        subscribeAllBtn.ActiveSelf = m_notAcceptID.Count > 0;
        rewardBtn.ActiveSelf = m_notAcceptID.Count == 0 && !m_IsGot;
        isGotObj.ActiveSelf = m_notAcceptID.Count == 0 && m_IsGot;
    }

    private void AllSubscribeOnClick() => Player.C_USER_WECHAT_SUBSCRIBE_AUTH(m_notAcceptID.Take(c_MaxAtOnce), OnAccepted);

    /// <summary>
    /// Marks the reward as taken before the request is sent, which replaces the button by the text
    /// at once and leaves nothing to tap twice. The reply itself is not used.
    /// </summary>
    private void GetReward()
    {
        m_IsGot = true;
        RefreshReward();
        Player.C_GET_ALL_SUBSCRIBE_REWARD(static () => { });
    }
}

/// <summary>Tells once where the news can be found.</summary>
public sealed class SubscribePopForm : UGuiForm
{
    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Subscribe/Title"),
                    600,
                    420,
                    Ui.Column(
                        Ui.Box(0, 4),
                        Ui.Picture("HUD/letter", 96),
                        Ui.Paragraph(Texts.Get("UI/Subscribe/Where"), Role.Body, 0.5f),
                        Ui.Box(0, 4),
                        OkButton().Sized(0, 72)
                    ),
                    Close
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );
}
