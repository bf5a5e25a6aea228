/*
 * Builds a row of attribute cards and one explanation panel that they share. The position in
 * s_Attributes identifies an attribute throughout: for its card, its value and its texts. A tap
 * fills the panel, lets it grow out of the tapped card and starts a delay. The end of the delay or
 * a touch on the mask shrinks it again.
 */
namespace Vantry.Game;

// The player's four attributes. A tap on one explains it.
public partial class UserInfoForm
{
    private const float c_PanelShift = 58.93f;
    private const float c_MiddleHalfWidth = 130;
    private const float c_ScaleTime = 0.15f;
    private const float c_StayTime = 7;
    private const float c_PanelWidth = 300;

    /// <summary>
    /// The refresh methods write to fixed positions, 0 for Power up to 3 for Comfort. Reordering
    /// the entries without changing them would put numbers under the wrong names.
    /// </summary>
    private static readonly (string Term, string Icon)[] s_Attributes =
    [
        ("Power", CurrencyType.Power.Picture),
        ("HealLand", "TaskAndAchieve/HaveHealedLand"),
        ("HandbookPoint", CurrencyType.HandbookPoint.Picture),
        ("Comfort", CurrencyType.Comfort.Picture),
    ];

    private readonly Button[] m_CenterAttrBtn = new Button[s_Attributes.Length];
    private readonly Text[] m_CenterAttrValue = [.. s_Attributes.Select(static _ => Ui.Text("", Role.Body, 0.5f))];
    private UINode m_DescPanelMask = null!;
    private UINode m_RectDescPanelParent = null!;
    private Surface m_RectDescPanel = null!;
    private Image m_ImageDescPanelIcon = null!;
    private Text m_TxtDescPanelName = null!;
    private Text m_TxtDescPanelDesc = null!;
    /// <summary>
    /// The pending delay that closes the panel, or null before the first tap.
    /// </summary>
    private Owned? m_Hide;

    private LinearBox Attributes()
    {
        var row = Ui.Row().Sized(0, 124);
        for (int i = 0; i < s_Attributes.Length; i++)
        {
            // A copy for each pass, because the click handlers would otherwise share i and see its
            // final value, one past the last card.
            int index = i;
            var (term, icon) = s_Attributes[i];
            m_CenterAttrBtn[i] = new Button($"BtnCenterAttr{i}").OnClicked(() => OnBtnSelectCenterAttr(index)).Sized(1, 120).Flexible();
            row.Add(m_CenterAttrBtn[i])
                .With(
                    Ui.Card().Stretched(),
                    Ui.Picture(icon, 46).AtAnchor(0.5f, 1, 0, -8),
                    m_CenterAttrValue[i].Sized(130, 34).AtAnchor(0.5f, 0, 0, 32),
                    Ui.Text(Texts.Get("Attr/Name/" + term), Role.Tiny, 0.5f).Sized(130, 26).AtAnchor(0.5f, 0, 0, 8)
                );
        }

        return row;
    }

    // The panel covers the whole form, so that the next touch closes it.
    private UINode DescPanel()
    {
        m_RectDescPanel = Ui.Card(true);
        m_RectDescPanel.With(
            new Image().As(out m_ImageDescPanelIcon).Sized(46, 46).AtAnchor(0, 1, 14, -12),
            Ui.Text().As(out m_TxtDescPanelName).Sized(c_PanelWidth - 84, 40).AtAnchor(0, 1, 68, -14),
            Ui.Paragraph("", Role.Note).As(out m_TxtDescPanelDesc).Stretched(18, 14, 18, 62)
        );
        // Reaches 400 beyond the form on each side, so touches outside the window close the panel
        // as well.
        m_DescPanelMask = new Button("BtnClosetCenterAttr").OnClicked(OnBtnClosetCenterAttr).OnEscape().Stretched(-400, -400, -400, -400);
        // The card sits in a parent without a size of its own. That parent is moved to the tapped
        // card and scaled, so the panel grows from there and not from its own middle.
        return m_DescPanelMask.With(new UINode().As(out m_RectDescPanelParent).With(m_RectDescPanel)).Hidden();
    }

    private void RefreshAttributes()
    {
        m_CenterAttrValue[0].Value = Number(Player.GetElfPower());
        RefreshHealedLand();
        m_CenterAttrValue[2].Value = Number(Player.GetHandbookPoint());
        m_CenterAttrValue[3].Value = Number(Player.GetComfort());
        // The Comfort card is left out until its function is unlocked.
        m_CenterAttrBtn[3].ActiveSelf = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap);
    }

    private void RefreshHealedLand() => m_CenterAttrValue[1].Value = Number(TileMgr.Instance.GetMergeLivingTileCount);

    private void OnGameTask(GameTaskEventArgs e)
    {
        // Tasks of other kinds do not change this number, so they are ignored.
        if (e.ConditionType == Condition.HaveHealedLand)
        {
            RefreshHealedLand();
        }
    }

    private void OnBtnSelectCenterAttr(int index)
    {
        var (term, icon) = s_Attributes[index];
        m_ImageDescPanelIcon.Sprite = Sprites.Get(icon);
        m_TxtDescPanelName.Value = Texts.Get("Attr/Name/" + term);
        m_TxtDescPanelDesc.Value = Texts.Get("Attr/Desc/" + term);
        m_DescPanelMask.ActiveSelf = true;
        // Starts from zero at each tap, so the panel also grows anew when it was already open for
        // another card.
        m_RectDescPanelParent.LocalScale = Vector3.Zero;
        m_RectDescPanelParent.Position = m_CenterAttrBtn[index].Position;
        // Near the edge of the form, the panel is shifted towards the middle.
        float x = ToLocal(m_RectDescPanelParent.ToWorld(default)).X;
        // The text wraps at 300 - 36 = 264, the panel width less its side margins of 18. The 80
        // covers the margins of 14 and 62 above and below the text and leaves 4 over.
        m_RectDescPanel.SizeDelta = new Vector2(c_PanelWidth, m_TxtDescPanelDesc.Measure(c_PanelWidth - 36).Y + 80);
        // Within 130 of the middle there is no shift. At x = 200 the panel moves by -58.93, at x =
        // -200 by +58.93.
        m_RectDescPanel.PlaceAtAnchor(0.5f, 0, MathF.Abs(x) > c_MiddleHalfWidth ? -MathF.Sign(x) * c_PanelShift : 0, 66);
        m_RectDescPanelParent.ScaleTo(1, c_ScaleTime);
        // An older delay must end first, or it would close the new panel before its 7 seconds are
        // over.
        m_Hide?.End();
        m_Hide = WhileOpen.Delay(c_StayTime, HideCenterAttrUI);
    }

    private void OnBtnClosetCenterAttr()
    {
        m_Hide?.End();
        HideCenterAttrUI();
    }

    /// <summary>
    /// The mask is the ancestor of the panel, so it may only be switched off after the shrinking;
    /// earlier, the panel would vanish at once.
    /// </summary>
    private void HideCenterAttrUI() => m_RectDescPanelParent.ScaleTo(0, c_ScaleTime).OnComplete(() => m_DescPanelMask.ActiveSelf = false);

    private static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);
}
