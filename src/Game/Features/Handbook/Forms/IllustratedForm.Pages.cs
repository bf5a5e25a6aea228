/*
 * Shows the page of one chain, claims rewards, and keeps the header with its level, bonus and red
 * dots up to date. OpenChain stores the chain, selects a kind and calls Refresh, which rebuilds
 * the list through ShowChain. A tap on a cell arrives in OnDefCell, which claims a waiting reward
 * or else selects the kind. The state in m_Chain, m_Selected and m_Tab is shared with the rest of
 * the class and must be set before Refresh. Replies to claims can arrive after the form was
 * closed, so they check Available before they touch its nodes.
 */
namespace Vantry.Game;

// The page of a chain, the handbook's level, and the rewards that can be taken.
public sealed partial class IllustratedForm
{
    private void OpenChain(int chain)
    {
        m_Chain = chain;
        // ShowKind sets m_Selected, which ShowChain compares with each kind to mark the chosen
        // cell. After Refresh it would be too late, and the mark would stay on the earlier
        // selection.
        ShowKind(HandbookPages.BestOf(chain));
        Refresh();
    }

    private void ShowChain()
    {
        m_List.Content.Add(
            Ui.Row(
                    Ui.Button("‹", Theme.Calm, () => Step(-1)).Named("BtnLeft").Sized(64, 56),
                    Ui.Text(HandbookPages.NameOf(m_Chain), Role.Heading, 0.5f).Flexible(),
                    Ui.Button("›", Theme.Calm, () => Step(1)).Named("BtnRight").Sized(64, 56)
                )
                .Sized(0, 64)
        );
        var grid = m_List.Content.Add(Ui.Grid(162, 184));
        grid.Gap = 4;
        foreach (int kind in HandbookPages.KindsOf(m_Chain))
        {
            grid.Add(new IllustratedFormDefCell(kind, kind == m_Selected, OnDefCell));
        }
    }

    // Turns to the next chain in the list of which something was found.
    private void Step(int direction)
    {
        var type = GameEntry.ConfigTable.Tables.DTChainConfig.Get(m_Chain).HandbookType ?? HandbookType.None;
        // For elves this list is filtered by the chosen quality, so the arrows stay within that
        // quality.
        int[] chains = [.. ListedChains(type)];
        int place = Array.IndexOf(chains, m_Chain);
        for (int i = 1; i < chains.Length; i++)
        {
            // Adding chains.Length * i keeps the sum from going below zero before the remainder is
            // taken. With 5 chains, place 0 and direction -1, the first try is (0 - 1 + 5) % 5 =
            // 4, the last chain. The loop ends before it returns to the start, so a lone chain
            // stays open.
            int next = chains[(place + i * direction + chains.Length * i) % chains.Length];
            if (HandbookPages.IsChainFound(next))
            {
                OpenChain(next);
                return;
            }
        }
    }

    private void OnDefCell(int configId)
    {
        if (HandbookPages.HasUnclaimedReward(configId))
        {
            Claim(configId);
            return;
        }

        ShowKind(configId);
        Refresh();
    }

    // A tap takes all rewards of the page. The next tap counts only after the player has seen them.
    private void Claim(int configId) =>
        Book.TakeUnlockRewards(
            configId,
            reply =>
            {
                // The form may have closed before the reply came. The rewards are then shown at
                // once, without effects on its nodes.
                if (!Available)
                {
                    Array.ForEach([.. reply.ConfigIds], Book.RemoveAnimaID);
                    RewardInfoManager.OpenRewardInfo(reply.Resource);
                    return;
                }

                PlayUISound(0);
                ShowKind(configId);
                Effects.PlayInForm("ChainMergeEff", m_Hero);
                // The cells built here check NeedAnimaIDs to decide whether to play their opening
                // animation, so the IDs of the reply are removed only after this call.
                Refresh();
                Array.ForEach([.. reply.ConfigIds], Book.RemoveAnimaID);
                // This node covers the page and catches taps for c_OpeningSeconds, until the
                // reward window opens.
                m_Opening.ActiveSelf = true;
                WhileOpen.Delay(
                    c_OpeningSeconds,
                    () =>
                    {
                        m_Opening.ActiveSelf = false;
                        RewardInfoManager.OpenRewardInfo(reply.Resource);
                    }
                );
            }
        );

    // A kind that wasn't found is shown as a shadow, without a description.
    private void ShowKind(int configId)
    {
        m_Selected = configId;
        bool isFound = HandbookPages.IsFound(configId);
        m_Hero.Clear();
        m_About.DestroyChildren();
        // An ID of 0 means that there is no kind to show, so the hero stays empty after the Clear
        // above.
        if (configId != 0)
        {
            m_Hero.Show(configId, picture => picture.SetAlphaTranslucent(!isFound));
        }

        if (isFound)
        {
            var tables = GameEntry.ConfigTable.Tables;
            // The ID can belong to an elf or to an item. Elves are looked up first, and an ID
            // without an elf row must have an item row.
            var (desc, level) = tables.DTElfConfig.GetOrDefault(configId) is { } elf
                ? (elf.Desc, elf.Level)
                : (tables.DTItemDef.Get(configId).Desc, tables.DTItemDef.Get(configId).Level);
            m_About
                .Add(Ui.Card().FromTopLeft(474, 122, 264, 260))
                .With(
                    Ui.Text(Texts.Get("Common/BuildItemName", tables.GetItemName(configId), level), Role.Heading, 0.5f)
                        .FromTopLeft(22, 10, 220, 40),
                    Ui.QualityBadge((int)tables.GetItemQuality(configId)).FromTopLeft(-18, -26).Explained("Tips/Quality"),
                    Ui.Paragraph(desc, Role.Note, 0.5f).FromTopLeft(12, 50, 240, 138),
                    Ui.Pill(CurrencyType.HandbookPoint.Picture, $"+{HandbookRules.PointsOf(tables, configId)}", 44)
                        .FromTopLeft(20, 200)
                        .Explained("Attr/Desc/HandbookPoint"),
                    new RoundButton("HUD/help", "", Theme.Calm, 56)
                        .OnClicked(() => GameEntry.UI.OpenItemAccessForm(configId))
                        .Named("BtnAccess")
                        .FromTopLeft(192, 192, 56)
                );
        }
    }

    /// <summary>Shows the handbook's level and the progress to the next one.</summary>
    internal static void ShowLevel(Badge level, Bar bar)
    {
        int goal = GameEntry.ConfigTable.Tables.DTHandbookLevel.GetOrDefault(Book.UserHandbookLevel)?.Point ?? 0;
        int points = IllustratedManager.HandbookPoint;
        level.Label.Value = Book.UserHandbookLevel.ToString(CultureInfo.InvariantCulture);
        // A missing row or a Point of 0 leaves no goal to divide by, so the bar is full and shows
        // the points alone. Otherwise 30 points of 120 fill a quarter, and 150 of 120 fill the bar
        // while the caption still reads 150/120.
        if (goal > 0)
        {
            bar.FillAmount = Math.Min(1, points / (float)goal);
            bar.Caption = $"{points}/{goal}";
        }
        else
        {
            bar.FillAmount = 1;
            bar.Caption = $"{points}";
        }
    }

    private void RefreshHeader()
    {
        ShowLevel(m_Level, m_Progress);
        // The header is refreshed many times while the form is open, so the old chest has to go
        // before a new one is added. The same holds for the bonus pills below.
        m_Chest.DestroyChildren();
        m_Chest.Add(
            Ui.Chest(Book.ExistCanRecevieUpgradeReward ? RewardState.Claimable : RewardState.Open, Theme.Quality[3], 104).Stretched()
        );
        if (Book.ExistCanRecevieUpgradeReward)
        {
            m_Chest.Add(new RedDot().AtAnchor(1, 1, 4, 4));
        }

        int unclaimed = Book.CanRecevieRewardIds.Count;
        // Items are what remains after the elves. With 5 kinds waiting and 2 of them elves, both
        // tabs are due; with 5 elves among 5, only the elf tab is.
        int elves = Book.CanRecevieRewardIds.Count(id => IsElf(HandbookRules.ChainOf(GameEntry.ConfigTable.Tables, id)));
        // The red dot of a tab is hidden while its list is open, since the entries have their own.
        m_Due[0].ActiveSelf = elves < unclaimed && (m_Tab != 0 || m_Chain != 0);
        m_Due[1].ActiveSelf = elves > 0 && (m_Tab != 1 || m_Chain != 0);
        m_BtnJump.ActiveSelf = unclaimed > 0;
        m_BtnJump.Label = Texts.Get("UI/Illustrated/Finds", Math.Min(unclaimed, c_MaxCounted));
        m_Bonus.DestroyChildren();
        m_Bonus.With(HandbookBonus.CreatePills(Book.UserHandbookLevel));
    }

    private void OnClickHandbookLevelRewardInfoUIBtn()
    {
        if (!Book.ExistCanRecevieUpgradeReward)
        {
            GameEntry.UI.OpenUIForm(UIFormId.IllustratedLevelRewardForm);
            return;
        }

        // Read before the request is sent, so that the upgrade form receives the level from before
        // the claim.
        int before = Book.UserHandbookLevel;
        Book.TakeLevelRewards(reply =>
        {
            // The gains are shown even if this form has closed in the meantime; only the header
            // refresh needs it open.
            if (RewardInfoManager.GetResourceInfo(reply.Resource) is { Count: > 0 } gains)
            {
                GameEntry.UI.OpenUIForm(UIFormId.IllustratedUpgradeForm, new ParamReward(gains, extraParam: before));
            }

            if (Available)
            {
                RefreshHeader();
            }
        });
    }

    // Opens the next page with rewards that can be taken, first on the same tab.
    private void OnClickJumpToUnlockBtn()
    {
        if (Book.CanRecevieRewardIds.Count == 0)
        {
            return;
        }

        // False sorts before true, so chains of the current tab come first. The sort is stable and
        // keeps the order of the IDs within each group.
        List<int> chains =
        [
            .. Book
                .CanRecevieRewardIds.Select(static id => HandbookRules.ChainOf(GameEntry.ConfigTable.Tables, id))
                .Distinct()
                .OrderBy(chain => IsElf(chain) != (m_Tab == 1)),
        ];
        // If the open chain has no reward waiting, IndexOf gives -1 and the first entry is taken.
        // Otherwise the next one follows, and the last wraps round: index 2 of 3 gives 3 % 3 = 0.
        int chain = chains[(chains.IndexOf(m_Chain) + 1) % chains.Count];
        m_Tab = IsElf(chain) ? 1 : 0;
        ((Toggle)m_Tabs.Children[m_Tab]).SetSilently(true);
        // A quality filter left on could drop the new chain from the list that the arrows step
        // through.
        ShowAllQualities();
        OpenChain(chain);
    }
}
