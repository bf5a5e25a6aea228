/*
 * Shows the player's VIP progress, a row of levels to choose from, and the rights and two cards of
 * the chosen level. OnOpen picks a level and calls Show, which rebuilds the banner, the row and
 * the cards from ShopManager and UserDataManager. Choosing a level changes m_Selected and calls
 * Show again, as do the shop and VIP level events. The buttons send requests or explain why
 * nothing can be taken or bought, and the static helpers each build one part from a level's config
 * row.
 */
namespace Vantry.Game;

/// <summary>
/// The VIP page: the player's progress, and for each level its privileges, its gift and a pack that only this level can buy.
/// </summary>
public sealed class PrivilegeVipPage : ShopFormSubView
{
    private const float c_BadgeSize = 78;
    private const float c_GiftSize = 96;

    private readonly Image m_Level;
    private readonly Image m_Next;
    private readonly Bar m_Bar;
    private readonly Text m_Progress;
    private readonly UINode m_Levels;
    private readonly UINode m_Cards;
    private readonly UINode m_Daily;
    private readonly UINode m_Main;
    private readonly LinearBox m_Rights;
    /// <summary>
    /// Holds a VIPLevel, not an index into ShopManager.Levels; Show converts between the two.
    /// </summary>
    private int m_Selected;

    public PrivilegeVipPage()
    {
        var own = new Button("BtnRights")
            .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.CurUserPrivilegeVipDetailForm))
            .FromTopLeft(38, 2, c_BadgeSize);
        own.Add(new Image().As(out m_Level).Stretched());
        this.With(
            own,
            new Bar(Theme.Buy).As(out m_Bar).FromTopLeft(128, 12, 356, 32),
            Ui.Text("", Role.Tiny, 0.5f).As(out m_Progress).FromTopLeft(128, 50, 356, 26),
            new Image().As(out m_Next).FromTopLeft(494, 2, c_BadgeSize),
            new UINode("Daily").As(out m_Daily).FromTopLeft(600, 0, 104, 84),
            new UINode("Levels").As(out m_Levels).FromTopLeft(30, 96, 690, 124),
            Ui.Column().As(out m_Rights).FromTopLeft(52, 238, 470, 166),
            new UINode("Main").As(out m_Main).FromTopLeft(530, 232, 176, 176),
            new UINode("Cards").As(out m_Cards).FromTopLeft(37, 420, 676, 304)
        );
        m_Rights.Gap = 10;
        m_Rights.MainAlign = Align.Center;
    }

    private static ShopManager Book => ShopManager.Instance;
    private static int Level => UserDataManager.Instance.UserPrivilegeVipLevel;

    /// <summary>
    /// The gift search doesn't ask whether the level is reached. With the gifts of levels 1 and 2
    /// taken, a player of level 2 starts at level 3 and sees what comes next. If none is left, the
    /// player's own level is chosen.
    /// </summary>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Starts with the first level whose gift wasn't taken yet.
        m_Selected =
            ShopManager.Levels.FirstOrDefault(static row => !Book.UserPrivilegeVipLevelReceivedList.Contains(row.VIPLevel))?.VIPLevel
            ?? Level;
        Show();
        WhileOpen.Follow<ShopUpdateEventArgs>(Show);
        // A new recharge sum only requests fresh VIP data here. The page is redrawn by the two
        // events followed around this line.
        WhileOpen.Subscribe<UserRechargeSumUpdateEventArgs>(_ => Book.GetVIPServerInfo());
        WhileOpen.Follow<UserVipLevelEventArgs>(Show);
    }

    private void Show()
    {
        ShowBanner();
        // Counts the rows before the chosen one, which gives its index: with levels 1, 2, 3 and 3
        // selected, the result is 2.
        int chosen = ShopManager.Levels.TakeWhile(row => row.VIPLevel != m_Selected).Count();
        m_Levels.DestroyChildren();
        m_Levels.Add(
            Ui.ToggleRow(
                    chosen,
                    i =>
                    {
                        m_Selected = ShopManager.Levels[i].VIPLevel;
                        Show();
                    },
                    [.. ShopManager.Levels.Select(static row => new Choice(CreateLevelMark(row), $"{row.VIPLevel}", 106, 116))]
                )
                .Stretched()
        );
        // Without a config row for the selected level, the rights, the main reward and the cards
        // keep their previous content.
        if (ShopManager.LevelRow(m_Selected) is { } row)
        {
            VipRights.ShowPrivileges(m_Rights, row);
            m_Main.DestroyChildren();
            m_Main.With(
                new Rays(Theme.Lamp).FromTopLeft(-12, -22, 200),
                UIExtension.Gift(new CommonRewardInfo(row.MainReward, 1), 122, showsOne: false).FromTopLeft(27, 10, 122),
                Ui.Text(GameResourceMgr.GetResourceName(row.MainReward), Role.Note, 0.5f).FromTopLeft(0, 142, 176, 30)
            );
            m_Cards.DestroyChildren();
            m_Cards.With(Present(row), Pack(row));
        }
    }

    private void ShowBanner()
    {
        if (ShopManager.LevelRow(Level) is not { } row)
        {
            return;
        }

        // Null if there is no row for the next level. The banner then shows a full bar, the
        // caption for the highest level and no badge on the right.
        var next = ShopManager.LevelRow(Level + 1);
        int sum = AccountCtrl.Instance.info!.data!.rechargeSum;
        m_Level.Sprite = Sprites.Get("UserInfo/" + row.HeadPerfeb);
        m_Next.Sprite = next == null ? null : Sprites.Get("UserInfo/" + next.HeadPerfeb);
        m_Bar.Caption = next == null ? Texts.Get("Common/LevelMax") : $"{Texts.Get("Common/Yuan")}{sum}/{next.TotalCharge}";
        // The bar measures the way from this level to the next, while the caption shows the total.
        // With thresholds 100 and 300 and a sum of 150, the caption ends in 150/300, but the fill
        // is 50 / 200 = 0.25. The cast keeps the division from dropping the fraction.
        m_Bar.FillAmount = next == null ? 1 : (float)(sum - row.TotalCharge) / (next.TotalCharge - row.TotalCharge);
        // The sum can already exceed the next threshold while the level still lags behind; the
        // remainder then reads 0 instead of a negative amount.
        m_Progress.Value =
            next == null ? "" : Texts.Get("UI/VIP/ChargeDetails", Math.Max(0, next.TotalCharge - sum), Texts.Get(next.KeyName));
        m_Daily.DestroyChildren();
        // A level without a daily reward gets no chest at all.
        if (row.DailyReward > 0)
        {
            bool isTaken = Book.UserPrivilegeVipLevelDailyReceivedStatus;
            var chest = m_Daily.Add(new Button("BtnDaily").OnClicked(() => TakeDaily(row.DailyReward)).Stretched());
            chest.Add(Ui.Chest(isTaken ? RewardState.Claimed : RewardState.Claimable, Theme.Title, 84).AtAnchor(0.5f, 0.5f));
            if (!isTaken)
            {
                chest.Add(new RedDot().AtAnchor(1, 1, -4, -2));
            }
        }
    }

    // A gift that was taken can still be looked at.
    private static void TakeDaily(int group)
    {
        // The status is read at the tap, not taken from the drawing, so a second tap after the
        // reward has been booked leads to the preview and not to another request.
        if (!Book.UserPrivilegeVipLevelDailyReceivedStatus)
        {
            Book.GetVipDailyReward();
        }
        else if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonRewardPreviewShowForm,
                new CommonRewardPreviewShowFormParam(RewardInfoManager.GetRewardInfoByRewardGroupId(group), Texts.Get("Mall/Vip/Daily"))
            );
        }
    }

    /// <summary>
    /// A level above the player's gets only a padlock and returns early, so neither its pack nor
    /// its gift is advertised. A reached level can carry both marks at once: the item picture while
    /// its pack has purchases left, and the red dot while its gift isn't taken.
    /// </summary>
    private static UINode CreateLevelMark(DRVIPConfig row)
    {
        var badge = Ui.Picture("UserInfo/" + row.HeadPerfeb, 62);
        if (row.VIPLevel > Level)
        {
            return badge.With(Ui.Padlock(28).AtAnchor(1, 0, 6, -4));
        }

        if (GoodsOf(row).Left > 0)
        {
            // The pack of this level can still be bought.
            badge.Add(Ui.Picture("Item/230104", 34).AtAnchor(0, 0, -12, -6));
        }

        return Book.UserPrivilegeVipLevelReceivedList.Contains(row.VIPLevel) ? badge : badge.With(new RedDot().AtAnchor(1, 1, 6, 4));
    }

    /// <summary>
    /// A level missing from the dictionary counts as 0 purchases, so its pack starts with its full
    /// quota.
    /// </summary>
    private static SeverShopData GoodsOf(DRVIPConfig row) =>
        new(row.ExclusivePack, Book.UserPrivilegeVipEachDicts.GetValueOrDefault(row.VIPLevel));

    /// <summary>
    /// Shows only the first three gains: 3 * 96 + 2 * 8 = 304 fits into the row of 315. Cards are
    /// 331 wide, so the second one at 345 leaves a gap of 14 and ends at 676, the width of their
    /// parent.
    /// </summary>
    private static UINode Card(float x, string title, List<CommonRewardInfo> gains, TextButton button)
    {
        var things = Ui.Row([.. gains.Take(3).Select(static gain => UIExtension.Gift(gain, c_GiftSize))])
            .FromTopLeft(8, 92, 315, c_GiftSize);
        things.Gap = 8;
        things.MainAlign = Align.Center;
        return Ui.Card(true)
            .FromTopLeft(x, 0, 331, 296)
            .With(Ui.Text(title, Role.Body, 0.5f).FromTopLeft(10, 18, 311, 38), things, button.FromTopLeft(34, 218, 263, 62));
    }

    /// <summary>
    /// The conditions are worked out when the card is built and captured by the button, so the card
    /// must be rebuilt after a claim. The button stays tappable when grey, because the tap tells
    /// whether the gift was taken or the level is missing.
    /// </summary>
    private static UINode Present(DRVIPConfig row)
    {
        bool isReached = Level >= row.VIPLevel;
        bool isTaken = Book.UserPrivilegeVipLevelReceivedList.Contains(row.VIPLevel);
        bool canTake = isReached && !isTaken;
        return Card(
            0,
            Texts.Get("UI/VIP/Activation", Texts.Get(row.KeyName)),
            RewardInfoManager.GetRewardInfoByRewardGroupId(row.FreeReward),
            Ui.Button(
                    Texts.Get(isTaken ? "Common/Btn/Received" : "Common/Btn/Receive"),
                    canTake ? Theme.Go : Theme.Off,
                    () =>
                    {
                        if (canTake)
                        {
                            Book.UpgradeVIPLevel(row.VIPLevel);
                        }
                        else
                        {
                            GameEntry.SystemPrompt.ShowSystemPrompt(
                                isReached ? Prompt.Taken : Prompt.VipOnly,
                                false,
                                "",
                                Texts.Get(row.KeyName)
                            );
                        }
                    }
                )
                .Named("BtnTake")
        );
    }

    /// <summary>
    /// Buying needs both the level and a purchase left. If the level is missing, that reason is
    /// shown even when nothing is left either.
    /// </summary>
    private static UINode Pack(DRVIPConfig row)
    {
        var goods = GoodsOf(row);
        bool isReached = Level >= row.VIPLevel;
        bool canBuy = isReached && goods.Left > 0;
        var button = Ui.Button(
                "",
                Theme.Buy,
                () =>
                {
                    if (canBuy)
                    {
                        PaymentManager.Instance.C_PACK_CREATE_ORDER(goods.Id);
                    }
                    else
                    {
                        GameEntry.SystemPrompt.ShowSystemPrompt(
                            isReached ? Prompt.Bought : Prompt.VipPackOnly,
                            false,
                            "",
                            Texts.Get(row.KeyName)
                        );
                    }
                }
            )
            .Named("BtnBuy");
        goods.ShowPrice(button);
        // Set after ShowPrice, so that canBuy has the last word on the colour.
        button.Color = canBuy ? Theme.Buy : Theme.Off;
        return Card(345, Texts.Get(goods.Product.KeyName), goods.Gains, button)
            .With(Ui.Text(goods.Quota, Role.Tiny, 0.5f).FromTopLeft(10, 58, 311, 26));
    }
}
