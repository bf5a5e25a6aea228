/*
 * Gives the info bar a row of small tag buttons for the ways an item gives things, and one shared
 * panel with the numbers behind a tapped tag. BuildTags has to run first; it pairs each button
 * with a test on the item and a function that makes its lines. ShowTagsFor runs the tests and
 * shows the buttons that pass. A tap leads to ShowTagPanel, which fills and places the panel and
 * starts the countdown to HideTagPanel.
 */
namespace Vantry.Game;

// How the selected thing gives: a sign for each way, which tells more for a while when it is tapped.
public sealed partial class MergeMainForm
{
    private const float c_ReadingTime = 5, c_TagPanelWidth = 380, c_LineHeight = 44;
    private const string c_TimeIcon = "main_wpxx_bq_icon_1", c_CountIcon = "main_wpxx_bq_icon_2", c_StrengthIcon = "main_wpxx_bq_icon_3", c_ElfIcon = "main_wpxx_bq_icon_4";
    private const string c_HouseIcon = "main_wpxx_bq_icon_5";

    private readonly LinearBox m_TagLines = Ui.Column();
    private readonly Surface m_InfoBarPanel_TagPanel_Transf = Ui.Card();
    /// <summary>
    /// Empty until BuildTags has run; ShowTagsFor would then just hide the row.
    /// </summary>
    private Tag[] m_Tags = [];
    private Owned? m_TagPanelHideCountdown;

    private void BuildTags()
    {
        // Each test mirrors its lines, so that a visible tag has at least one to tell. A row with
        // TapCreate set, TapDouble false, TapRechargeCD 0 and TapMaxCount 5 passes and gives the
        // count line alone. A new line needs its condition added to the test as well.
        m_Tags =
        [
            AddTag("TapTagBtn", "Common/cctb_1", static info => info.ItemDef is { TapCreate: not 0, TapDouble: false } row && (row.TapRechargeCD != 0 || row.TapMaxCount != 0),
                static row => [Time("TapRechargeCD", row.TapRechargeCD, row.TapRechargeCDTime), Count(c_CountIcon, "TapMaxCount", row.TapMaxCount)]),
            AddTag("GatherTagBtn", "Common/cctb_2", static info =>
                    info.ItemDef is { HarvestCreate: not 0 } row && (row.HarvestTime != 0 || row.HarvestCostWorkCapacity != 0 || row.MaxHarvesters != 0),
                static row => [
                    Time("HarvestTime", row.HarvestTime, row.HarvestTime), Count(c_StrengthIcon, "HarvestCostWorkCapacity", row.HarvestCostWorkCapacity),
                    Count(c_ElfIcon, "MaxHarvesters", row.MaxHarvesters)]),
            AddTag("AroundTagBtn", "Common/cctb_3", static info => info.ItemDef is { NearbyCreate: not 0 } row && (row.NearbyCreateCD != 0 || row.NearbyMaxCount != 0),
                static row => [Time("NearbyCreateCD", row.NearbyCreateCD, row.NearbyCreateCDTime), Count(c_CountIcon, "NearbyMaxCount", row.NearbyMaxCount)]),
            AddTag("WaitTagBtn", "MainUI/" + c_TimeIcon, static info => info.ItemDef is { DieCreate: not "", Lifetime: not 0 },
                static row => [Time("WaitTime", row.Lifetime, row.Lifetime)]),
            AddTag("ElfHouseTagBtn", "MainUI/" + c_HouseIcon, static info => info.IsElfHouseEffective, static _ => [ElfHouseLine]),
            AddTag("ChargeTagBtn", "Common/cctb_5", static info => info.ItemDef.ChargingCreate != 0, static row => [Time("ChargingCD", 1, row.ChargingCD)])
        ];
        // ShowTagPanel reckons the height as lines times c_LineHeight, so a gap would make the
        // column taller than its panel.
        m_TagLines.Gap = 0;
        m_InfoBarPanel_TagPanel_Transf.Add(m_TagLines.Over(18, 10, 18, 10));
        InfoBarPanel.Add(m_InfoBarPanel_TagPanel_Transf.Hidden());
    }

    /// <summary>
    /// Worked out anew at each tap, so a change in the player's rights shows the next time.
    /// </summary>
    private static TagLine ElfHouseLine => new(c_HouseIcon, "ElfHouseLimit", Texts.Get("Common/ElfHouse",
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BaseElfHouseLimit + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddElfHouseLimit, 0))));

    private Tag AddTag(string name, string icon, Predicate<ItemInfo> isShown, Func<DRItemDef, TagLine?[]> lines)
    {
        var button = new Button("InfoBar_" + name).Sized(48, 44).With(new Surface("Tag", static (canvas, rect, _) =>
            canvas.Plate(rect, 12, Theme.Calm.Light(0.75f), Theme.Calm.Light(0.5f), Theme.Calm.Dark(0.1f), 2)).Over(0, 2, 0, 2), Ui.Picture(icon).Over(8, 6, 8, 6));
        // Reads the item when tapped, not when the button is built, so the same button serves
        // whichever item is selected. Without an available entity the tap does nothing.
        button.Clicked += () =>
        {
            if (IsAvailable(m_ItemEntity))
            {
                ShowTagPanel(button, lines(m_ItemEntity!.Ctrl.Info.ItemDef));
            }
        };
        InfoBarTags.Add(button);
        return new Tag(button, isShown);
    }

    private void ShowTagsFor(ItemInfo info)
    {
        bool isAnyShown = false;
        foreach (var tag in m_Tags)
        {
            // The inner assignment runs first and gives the button its own result; |= doesn't
            // short-circuit, so the tests go on after the first hit.
            isAnyShown |= tag.Button.ActiveSelf = tag.IsShown(info);
        }
        InfoBarTags.ActiveSelf = isAnyShown;
    }

    private void ShowTagPanel(Button button, TagLine?[] lines)
    {
        m_TagLines.DestroyChildren();
        // OfType drops the nulls that Time and Count return for values that aren't set.
        foreach (var line in lines.OfType<TagLine>())
        {
            m_TagLines.Add(Ui.Row(Ui.Picture("MainUI/" + line.Icon, 34), Ui.Text(Texts.Get("InfoBarPanel/Tag/" + line.Term), Role.Note), Ui.Spacer(), Ui.Text(line.Value, Role.Note)).Sized(0, c_LineHeight));
        }
        // Two lines give 2 * 44 + 20 = 108; the 20 is the margin of 10 above and below the column.
        m_InfoBarPanel_TagPanel_Transf.Sized(c_TagPanelWidth, m_TagLines.ChildCount * c_LineHeight + 20).At(0.5f, 0, 0, 152);
        // Centres the panel on the button but keeps it within the bar: in a bar 700 wide, most is
        // (700 - 380) / 2 = 160, so a button at 250 gets its panel at 160. The bar must be at
        // least 380 wide, because Math.Clamp throws when its lower bound exceeds the upper.
        float x = InfoBarPanel.ToLocal(button.ToWorld(Vector2.Zero)).X, most = (InfoBarPanel.Width - c_TagPanelWidth) / 2;
        m_InfoBarPanel_TagPanel_Transf.AnchoredPosition = new Vector2(Math.Clamp(x, -most, most), 152);
        m_InfoBarPanel_TagPanel_Transf.ActiveSelf = true;
        // Ends the earlier countdown, which would otherwise close the new panel too soon.
        m_TagPanelHideCountdown?.End();
        m_TagPanelHideCountdown = WhileOpen.Delay(c_ReadingTime, HideTagPanel);
    }

    private void HideTagPanel()
    {
        m_TagPanelHideCountdown?.End();
        m_InfoBarPanel_TagPanel_Transf.ActiveSelf = false;
    }

    /// <summary>
    /// isTold decides whether there is a line, seconds what it says, so a caller can test one field
    /// and print another. Charging passes 1 and gets its line even for 0 seconds.
    /// </summary>
    private static TagLine? Time(string term, int isTold, int seconds) => isTold == 0 ? null : new TagLine(c_TimeIcon, term, TimeUtility.SecondToHHMMSS(seconds));

    private static TagLine? Count(string icon, string term, int count) => count == 0 ? null : new TagLine(icon, term, Plain(count));

    private sealed record TagLine(string Icon, string Term, string Value);

    private sealed record Tag(Button Button, Predicate<ItemInfo> IsShown);
}
