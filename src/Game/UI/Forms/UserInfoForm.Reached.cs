/*
 * Builds and fills the attribute row, its description panel and the elf slots of the profile. The
 * Build methods create the controls that the Refresh methods write to, so they must run first.
 * OnOpen then fills everything once, and events refresh the healed land and the elves later. A tap
 * on an attribute opens the one shared panel, which a countdown or another tap hides again.
 */
using System.Text.Json;

namespace Vantry.Game;

// What the player has reached, with a word on each, and the elves that others see.
public sealed partial class UserInfoForm
{
    /// <summary>
    /// The first two are indexes into s_CenterAttrs and must follow its order.
    /// </summary>
    private const int c_HealedLand = 1, c_Comfort = 3, c_ShownElves = 5;
    private const float c_ReadingTime = 7, c_DescTime = 0.15f, c_DescWidth = 300;

    /// <summary>
    /// The order is shared with the buttons, the texts and the values in RefreshAttributes; a row
    /// moved here must move there too.
    /// </summary>
    private static readonly (string Icon, string DescTerm)[] s_CenterAttrs =
    [
        ("Item/Currency/6", "Attr/Desc/Power"), ("TaskAndAchieve/HaveHealedLand", "Attr/Desc/HealLand"),
        ("Item/Currency/5", "Attr/Desc/HandbookPoint"), ("Item/Currency/26", "Attr/Desc/Comfort")
    ];

    private readonly Button[] m_CenterAttrBtns = new Button[s_CenterAttrs.Length];
    private readonly Text[] m_CenterAttrTexts = new Text[s_CenterAttrs.Length];
    private readonly Slot[] m_ElfDisplayFieldBtns = new Slot[c_ShownElves];
    /// <summary>
    /// Serial ids of the pictures in the slots, by slot; 0 where a slot is empty.
    /// </summary>
    private readonly int[] m_ElfDisplayFieldUIEntityIds = new int[c_ShownElves];
    private readonly Surface m_RectDescPanel = Ui.Card();
    private readonly Image m_ImageDescPanelIcon = new();
    private UINode m_ElfDisplayFieldRedPoint = null!;
    private Text m_TxtDescPanelDesc = null!;
    /// <summary>
    /// The countdown that hides the description panel.
    /// </summary>
    private Owned? m_DescHide;

    private LinearBox BuildAttributes()
    {
        var row = Ui.Row().Sized(0, 62);
        row.Cross = Align.Stretch;
        for (int i = 0; i < s_CenterAttrs.Length; i++)
        {
            // The lambda needs a copy of its own: a for loop has a single i, which is 4 by the
            // time that anyone taps.
            int index = i;
            m_CenterAttrBtns[i] = row.Add(new Button("BtnAttr" + i).OnClicked(() => OnBtnSelectCenterAttr(index)).Growing()).With(
                Ui.Card().Over(), Ui.Picture(s_CenterAttrs[i].Icon, 44).At(0, 0.5f, 6),
                Ui.Text("", Role.Note, 0.5f).As(out m_CenterAttrTexts[i]).Over(50, 0, 8));
        }
        return row;
    }

    private LinearBox BuildShowcase()
    {
        var row = Ui.Row().Sized(0, 116);
        row.Main = Align.Center;
        for (int i = 0; i < c_ShownElves; i++)
        {
            m_ElfDisplayFieldBtns[i] = row.Add(new Slot().Sized(110, 108));
            m_ElfDisplayFieldBtns[i].Clicked += OnBtnSelectElf;
        }
        m_ElfDisplayFieldBtns[^1].Add(new RedDot().As(out m_ElfDisplayFieldRedPoint).At(1, 1, 4, 4));
        return Ui.Column(Ui.Text(Texts.Say("精灵展示"), Role.Soft), row);
    }

    private Surface BuildDescPanel() => m_RectDescPanel.With(
        new Button("BtnClosetCenterAttr").OnClicked(HideCenterAttrUI).Over(),
        m_ImageDescPanelIcon.Sized(48, 48).At(0, 0.5f, 16),
        Ui.Paragraph("", Role.Note).As(out m_TxtDescPanelDesc).Over(78, 10, 16, 10)).Hidden();

    private void RefreshAttributes()
    {
        // One value for each row of s_CenterAttrs, in the same order.
        int[] values = [Player.GetElfPower(), TileMgr.Instance.GetMergeLivingTileCount, Player.GetHandbookPoint(), Player.GetComfort()];
        for (int i = 0; i < values.Length; i++)
        {
            m_CenterAttrTexts[i].Value = values[i].ToString(CultureInfo.InvariantCulture);
        }
        m_CenterAttrBtns[c_Comfort].ActiveSelf = FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap);
    }

    private void RefreshHealedLand(Condition condition)
    {
        if (condition == Condition.HaveHealedLand)
        {
            m_CenterAttrTexts[c_HealedLand].Value = TileMgr.Instance.GetMergeLivingTileCount.ToString(CultureInfo.InvariantCulture);
        }
    }

    // Once in a player's life, after the handbook has opened.
    private static bool TakeShowcaseHint()
    {
        // Returns before the stored flag is touched, so the hint isn't used up while the handbook
        // is locked.
        if (!IllustratedManager.Instance.m_FunctionIsUnlocked)
        {
            return false;
        }
        string stored = SettingManager.UserDataRedTipInfoJson;
        var info = (stored == "" ? null : JsonSerializer.Deserialize<UserDataRedTipInfo>(stored)) ?? new UserDataRedTipInfo();
        // Read before it is cleared and saved, so a later call finds false.
        bool isDue = info.ElfDisplayRedPoint;
        info.ElfDisplayRedPoint = false;
        SettingManager.UserDataRedTipInfoJson = JsonSerializer.Serialize(info);
        return isDue;
    }

    /// <summary>
    /// Closes the old picture of each slot before it opens the new one. With three elves, slots 0
    /// to 2 get pictures, while 3 and 4 turn unknown with id 0; elves after the fifth aren't shown.
    /// WhileOpen closes the pictures with the form, so OnClose doesn't handle them.
    /// </summary>
    private void RefreshElfDisplayField(bool isShowRedPoint)
    {
        m_ElfDisplayFieldRedPoint.ActiveSelf = isShowRedPoint;
        var elves = Player.GetDisplayElfs();
        for (int i = 0; i < c_ShownElves; i++)
        {
            GameEntry.UIEntity.TryCloseUIEntity(m_ElfDisplayFieldUIEntityIds[i]);
            bool isFull = i < elves.Count;
            m_ElfDisplayFieldBtns[i].IsUnknown = !isFull;
            m_ElfDisplayFieldUIEntityIds[i] = !isFull ? 0
                : WhileOpen.OpenUIEntity(elves[i], new UIEntityItemParam { configID = elves[i], parent = m_ElfDisplayFieldBtns[i] });
        }
    }

    private void OnBtnSelectElf()
    {
        if (!IllustratedManager.Instance.m_FunctionIsUnlocked)
        {
            TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/ElfShowLock"));
            return;
        }
        GameEntry.UI.OpenUIForm(UIFormId.ElfDisplaySelectForm);
        m_ElfDisplayFieldRedPoint.ActiveSelf = false;
    }

    private void OnBtnSelectCenterAttr(int index)
    {
        m_ImageDescPanelIcon.Sprite = Sprites.Get(s_CenterAttrs[index].Icon);
        m_TxtDescPanelDesc.Value = Texts.Get(s_CenterAttrs[index].DescTerm);
        // Above its sign, and never beyond the window.
        var parent = (UINode)m_RectDescPanel.Parent!;
        var place = parent.ToLocal(m_CenterAttrBtns[index].Position.ToVector2());
        // Places count from the parent's middle. In a parent 660 wide this is 180, so a button at
        // 250 puts the panel at 180. The parent must be at least 300 wide, or Math.Clamp throws.
        float most = (parent.Width - c_DescWidth) / 2;
        // 94 is the 78 and 16 that BuildDescPanel leaves beside the text, so the text is measured
        // at the 206 it really gets. It must be set before this.
        m_RectDescPanel.Sized(c_DescWidth, m_TxtDescPanelDesc.Measure(c_DescWidth - 94).Y + 40);
        m_RectDescPanel.AnchoredPosition = new Vector2(Math.Clamp(place.X, -most, most), place.Y + 80);
        m_RectDescPanel.LocalScale = Vector3.Zero;
        m_RectDescPanel.ActiveSelf = true;
        // A closing motion still under way would work against the new one and switch the panel off
        // at its end.
        Motions.EndAll(m_RectDescPanel);
        m_RectDescPanel.ScaleTo(1, c_DescTime);
        // Without this, a second tap 5 s after the first would have its text hidden after only 2
        // s.
        m_DescHide?.End();
        m_DescHide = WhileOpen.Delay(c_ReadingTime, HideCenterAttrUI);
    }

    private void HideCenterAttrUI()
    {
        m_DescHide?.End();
        Motions.EndAll(m_RectDescPanel);
        // The panel stays active until it has shrunk, or the motion couldn't be seen.
        m_RectDescPanel.ScaleTo(0, c_DescTime).OnComplete(() => m_RectDescPanel.ActiveSelf = false);
    }
}
