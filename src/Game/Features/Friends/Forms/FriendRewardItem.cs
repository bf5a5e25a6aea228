/*
 * Builds one row of the intimacy rewards, with the level's name and progress, the bonuses it adds,
 * and its gifts. The constructor derives the whole look from its arguments and keeps none of them
 * for later updates, so a changed intimacy or a claimed reward needs a new row. BonusesOf can be
 * called without a row.
 */
namespace Vantry.Game;

/// <summary>A level of intimacy, with its daily limits and its reward.</summary>
internal sealed class FriendRewardItem : UINode
{
    public FriendRewardItem(DRIntimacyLevel config, int nowIntimacy, bool isGot, Action RewardOnClick)
        : base(nameof(FriendRewardItem))
    {
        // A claimed reward counts as reached even if the intimacy is below the threshold now.
        bool isThere = isGot || nowIntimacy >= config.IntimacyCount;
        string needed = GameUtility.ConversionUnitOfQuantity(config.IntimacyCount, 4);
        // A reached level shows the threshold twice instead of the real value: with 730 of 500 it
        // reads 500/500. With 120 of 500 the 120 is coloured.
        string have = isThere ? needed : $"<color=#FF8976>{GameUtility.ConversionUnitOfQuantity(nowIntimacy, 4)}</color>";
        var words = Ui.Column(
            Ui.Text($"{Texts.Get(config.KeyName)} ({have}/{needed})", Role.Body).Sized(0, 34),
            Ui.Paragraph(string.Join("  ", BonusesOf(config)), Role.Tiny).Sized(0, 54)
        );
        words.Gap = 4;
        var row = Ui.CardRow(0, words.Flexible());
        var rewards = row.GetInChildren<LinearBox>()!;
        foreach (var reward in RewardInfoManager.GetRewardInfoByRewardGroupId(config.Reward))
        {
            rewards.Add(
                new GiftTap(
                    reward,
                    84,
                    isGot ? RewardState.Claimed
                        : isThere ? RewardState.Claimable
                        : RewardState.Open,
                    RewardOnClick
                )
            );
        }

        // The button appears for a reward that can be claimed now, and runs the same action as a
        // tap on one of the gifts.
        if (isThere && !isGot)
        {
            rewards.Add(Ui.Button(Texts.Get("Common/Btn/Accept"), Theme.Buy, RewardOnClick).Named($"Reward{config.ID}").Sized(128, 62));
        }

        Add(row.Stretched());
    }

    /// <summary>The daily limits that a level raises.</summary>
    public static IEnumerable<string> BonusesOf(DRIntimacyLevel row)
    {
        // The table holds totals, so the gain is the difference from the row with the ID before. A
        // total of 5 after 3 gives 2. The first level has no row before it and shows its full
        // totals. Gains of zero or less are left out.
        var before = GameEntry.ConfigTable.Tables.DTIntimacyLevel.GetOrDefault(row.ID - 1);
        (string Term, int More)[] all =
        [
            ("UI/Friend/AddGiveGifts", row.GiveGiftAdd - (before?.GiveGiftAdd ?? 0)),
            ("UI/Friend/AddFlyItem", row.FlyItemAdd - (before?.FlyItemAdd ?? 0)),
            ("UI/Friend/AddWater", row.WaterAdd - (before?.WaterAdd ?? 0)),
        ];
        return all.Where(static each => each.More > 0).Select(static each => Texts.Get(each.Term, each.More));
    }
}
