/*
 * Shows a row of signs for an item, each with a function that turns the item into lines of
 * details. Show runs these functions to decide which signs are visible, and a tap on a sign runs
 * its function again to fill the one shared card above the panel. The card hides after five
 * seconds, or at once when Show gets another item. Show has to be called before taps have an
 * effect, since they use the item it stored.
 */
namespace Vantry.Game;

/// <summary>The signs for the ways in which an item gives things. A tap on a sign shows details for a while.</summary>
public sealed class ItemTags
{
    private const float c_ReadingSeconds = 5;
    private const float c_TagPanelWidth = 430;
    private const float c_LineHeight = 44;
    private const int c_TimeIcon = 1;
    private const int c_CountIcon = 2;
    private const int c_StrengthIcon = 3;
    private const int c_ElfIcon = 4;
    private const int c_HouseIcon = 5;

    private readonly LinearBox m_Row;
    private readonly LinearBox m_TagLines = Ui.Column();
    private readonly UINode m_Panel;
    private readonly float m_Distance;
    private readonly Surface m_InfoBarPanel_TagPanel_Transf = Ui.Card();
    private readonly Tag[] m_Tags;
    private ItemInfo? m_Info;
    /// <summary>
    /// The countdown that hides the card. At most one should run, so it is ended before a new one
    /// starts.
    /// </summary>
    private Owned? m_TagPanelHideCountdown;

    /// <param name="row">The parent of the signs.</param>
    /// <param name="panel">The panel above which the details are shown.</param>
    /// <param name="distance">The space between the panel and the details, for what lies there.</param>
    public ItemTags(LinearBox row, UINode panel, float distance = 4)
    {
        m_Row = row;
        m_Panel = panel;
        m_Distance = distance;
        // Each sign is paired with the function for its details. The order here is the order in
        // the row.
        m_Tags =
        [
            AddTag("InfoBar_TapTagBtn", "Common/cctb_1", GetTapLines),
            AddTag("InfoBar_GatherTagBtn", "Common/cctb_2", GetHarvestLines),
            AddTag("InfoBar_AroundTagBtn", "Common/cctb_3", GetNearbyLines),
            AddTag("InfoBar_WaitTagBtn", IconOf(c_TimeIcon), GetLifetimeLines),
            AddTag("InfoBar_ElfHouseTagBtn", IconOf(c_HouseIcon), GetElfHouseLines),
            AddTag("InfoBar_ChargeTagBtn", "Common/cctb_5", GetChargeLines),
        ];
        m_TagLines.Gap = 0;
        m_InfoBarPanel_TagPanel_Transf.Add(m_TagLines.Stretched(18, 10, 18, 10));
        // The card is a child of the panel, so it moves along with it, and ShowTagPanel places it
        // in the panel's coordinates.
        panel.Add(m_InfoBarPanel_TagPanel_Transf.Hidden());
    }

    /// <summary>Shows the signs of an item. Ways without details have none. Null hides all signs.</summary>
    public void Show(ItemInfo? info)
    {
        m_Info = info;
        // Without this, an open card would still tell of the previous item.
        HidePanel();
        foreach (var tag in m_Tags)
        {
            // A function gives an empty array when the item lacks that way, and null for each
            // value that is 0. The sign needs at least one real line, so a way whose values are
            // all 0 has no sign either.
            tag.Button.ActiveSelf = info != null && Array.Exists(tag.LinesOf(info), static line => line != null);
        }

        // With no sign left, the row itself is hidden too.
        m_Row.ActiveSelf = Array.Exists(m_Tags, static tag => tag.Button.ActiveSelf);
    }

    public void HidePanel()
    {
        m_TagPanelHideCountdown?.End();
        m_InfoBarPanel_TagPanel_Transf.ActiveSelf = false;
    }

    /// <summary>
    /// Items with TapDouble have no lines here. For others, a TapRechargeCD of 0 and a TapMaxCount
    /// of 5 give null and one line with the 5.
    /// </summary>
    private static TagLine?[] GetTapLines(ItemInfo info) =>
        info.ItemDef is not { TapCreate: not 0, TapDouble: false } row
            ? []
            :
            [
                row.TapRechargeCD == 0 ? null : new TagLine(c_TimeIcon, "TapRechargeCD", TimeUtility.SecondToHHMMSS(row.TapRechargeCDTime)),
                Number(c_CountIcon, "TapMaxCount", row.TapMaxCount),
            ];

    /// <summary>
    /// Up to three lines: the time, the work capacity it costs and the largest number of
    /// harvesters, each left out when it is 0.
    /// </summary>
    private static TagLine?[] GetHarvestLines(ItemInfo info) =>
        info.ItemDef is not { HarvestCreate: not 0 } row
            ? []
            :
            [
                row.HarvestTime == 0 ? null : new TagLine(c_TimeIcon, "HarvestTime", TimeUtility.SecondToHHMMSS(row.HarvestTime)),
                Number(c_StrengthIcon, "HarvestCostWorkCapacity", row.HarvestCostWorkCapacity),
                Number(c_ElfIcon, "MaxHarvesters", row.MaxHarvesters),
            ];

    private static TagLine?[] GetNearbyLines(ItemInfo info) =>
        info.ItemDef is not { NearbyCreate: not 0 } row
            ? []
            :
            [
                row.NearbyCreateCD == 0
                    ? null
                    : new TagLine(c_TimeIcon, "NearbyCreateCD", TimeUtility.SecondToHHMMSS(row.NearbyCreateCDTime)),
                Number(c_CountIcon, "NearbyMaxCount", row.NearbyMaxCount),
            ];

    private static TagLine?[] GetLifetimeLines(ItemInfo info) =>
        info.ItemDef is not { DieCreate: not "", Lifetime: not 0 } row
            ? []
            : [new TagLine(c_TimeIcon, "WaitTime", TimeUtility.SecondToHHMMSS(row.Lifetime))];

    /// <summary>
    /// The limit is the base value from the tables plus what the player's rights add, and doesn't
    /// depend on the item. The item only decides, through IsElfHouseEffective, whether the line is
    /// shown.
    /// </summary>
    private static TagLine?[] GetElfHouseLines(ItemInfo info)
    {
        int limit =
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BaseElfHouseLimit
            + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddElfHouseLimit, 0));
        return info.IsElfHouseEffective ? [new TagLine(c_HouseIcon, "ElfHouseLimit", Texts.Get("Common/ElfHouse", limit))] : [];
    }

    private static TagLine?[] GetChargeLines(ItemInfo info) =>
        info.ItemDef is not { ChargingCreate: not 0 } row
            ? []
            : [new TagLine(c_TimeIcon, "ChargingCD", TimeUtility.SecondToHHMMSS(row.ChargingCD))];

    /// <summary>
    /// Leaves out a value of 0 by giving null, which Show and ShowTagPanel both skip.
    /// </summary>
    private static TagLine? Number(int icon, string term, int number) => number == 0 ? null : new TagLine(icon, term, $"{number}");

    private static string IconOf(int number) => $"MainUI/main_wpxx_bq_icon_{number}";

    private Tag AddTag(string name, string icon, Func<ItemInfo, TagLine?[]> linesOf)
    {
        var button = m_Row.Add(
            new Button(name)
                .Sized(46, InfoPanel.RowHeight)
                .With(new Surface("Tag", PaintTag).Stretched(0, 3, 0, 3), Ui.Picture(icon).Stretched(7, 7, 7, 7))
        );
        // The lines are made at the tap and not kept from Show, so the card has the values of that
        // moment.
        button.Clicked += () =>
        {
            if (m_Info != null)
            {
                ShowTagPanel(button, linesOf(m_Info));
            }
        };
        return new Tag(button, linesOf);
    }

    private static void PaintTag(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, 12, Theme.Calm.Lighten(0.75f), Theme.Calm.Lighten(0.5f), Theme.Calm.Darken(0.1f), 2);

    /// <summary>
    /// Fills the shared card with the lines of one sign, places it above the panel, and starts the
    /// time until it hides. A tap on another sign replaces the content.
    /// </summary>
    private void ShowTagPanel(Button button, TagLine?[] lines)
    {
        m_TagLines.DestroyChildren();
        foreach (var line in lines.OfType<TagLine>())
        {
            m_TagLines.Add(
                Ui.Row(
                        Ui.Picture(IconOf(line.Icon), 34),
                        Ui.Text(Texts.Get("InfoBarPanel/Tag/" + line.Term), Role.Note),
                        Ui.Spacer(),
                        Ui.Text(line.Value, Role.Note)
                    )
                    .Sized(0, c_LineHeight)
            );
        }

        // The details are above their sign, as far as the screen's width allows.
        float x = m_Panel.ToLocal(button.ToWorld(Vector2.Zero)).X;
        // The farthest the middle of the card may be from the middle of the panel. In a design
        // width of 1000 that is (1000 - 430) / 2 - 8 = 277, which leaves 8 to the edge if the
        // panel is centered.
        float maxX = (Screen.DesignSize.X - c_TagPanelWidth) / 2 - 8;
        // The added 20 is the margin of 10 above and below the lines, so two lines give 2 * 44 +
        // 20 = 108.
        m_InfoBarPanel_TagPanel_Transf
            .Sized(c_TagPanelWidth, m_TagLines.ChildCount * c_LineHeight + 20)
            .AtAnchor(0.5f, 0, Math.Clamp(x, -maxX, maxX), m_Panel.Height + m_Distance);
        m_InfoBarPanel_TagPanel_Transf.ActiveSelf = true;
        // An earlier countdown would hide the new card too soon: after taps at 0 and 4 seconds,
        // the first would end it at 5, and not at 9.
        m_TagPanelHideCountdown?.End();
        m_TagPanelHideCountdown = m_Panel.Scope.Delay(c_ReadingSeconds, HidePanel);
    }

    /// <summary>
    /// Term is the last part of the text key under InfoBarPanel/Tag/, and Icon is the number that
    /// IconOf puts into the picture's path.
    /// </summary>
    private sealed record TagLine(int Icon, string Term, string Value);

    private sealed record Tag(Button Button, Func<ItemInfo, TagLine?[]> LinesOf);
}
