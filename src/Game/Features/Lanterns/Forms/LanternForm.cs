/*
 * Builds one page for all the states of the form; RefreshState then decides which of its nodes are
 * visible. curChooseID is the shared selection: the row of pictures sets it, and the code that
 * prices, makes and releases a lantern reads it. Making runs from a request to LanternManager
 * through an animation under a click mask to a refresh, which leads on to writing. Releasing
 * passes the empty check, the word check, the request and the flight, and then the form closes.
 * Night and Lamp also give the other lantern forms their sky and pictures.
 */
namespace Vantry.Game;

/// <summary>Makes a wishing lantern, writes on it and releases it. One can be released each night.</summary>
public sealed class LanternForm : UGuiForm
{
    private const float c_SheetHeight = 560;
    private const float c_LampHeight = 440;

    private ScenePage m_Page = null!;
    private UINode lanternParent = null!;
    private UINode clickMask = null!;
    private UINode m_Kinds = null!;
    private UINode LanternMake = null!;
    private UINode LanternWrite = null!;
    private UINode m_Words = null!;
    private UINode lockObj = null!;
    private Text lanternName = null!;
    private Text descTxt = null!;
    private Text inputCount = null!;
    private Text m_Wish = null!;
    private Text LanternNoTimes = null!;
    private Surface addCount = null!;
    private InputField lanternInput = null!;
    private TextButton makeBtnObj = null!;
    private TextButton m_Release = null!;
    private TextButton LanternLock = null!;
    /// <summary>
    /// ID of the selected kind. It is a key in DTLanternDef and also in DTItemDef, where the name,
    /// description and picture level come from, so a new lantern row needs an item row with the
    /// same ID.
    /// </summary>
    private int curChooseID;

    /// <summary>The night sky behind the lanterns.</summary>
    public static Scenery Night =>
        Scenery.Evening with
        {
            Sky = Colors.Rgb(0x2F3478),
            LowerSky = Colors.Rgb(0xB78AC8),
            HorizonHeight = 230,
            Moon = 0.86f,
        };

    private static LanternManager Lanterns => LanternManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static int MaxWishLength => Tables.DTGlobalConstant.Data.LanternWordsLimit;

    /// <summary>The picture of a flying lantern. Unlike the item, it has no stand.</summary>
    public static string PictureOf(int kind) => $"Event/Lantern{Math.Clamp(Tables.DTItemDef.GetOrDefault(kind)?.Level ?? 1, 1, 5)}";

    /// <summary>
    /// The width is 0.66 of the height, so a height of 100 gives 66. The picture follows the item's
    /// level, held between 1 and 5, so kinds of equal level look alike and an ID without an item
    /// gets the picture of level 1.
    /// </summary>
    public static Image Lamp(int kind, float height) => new Image(Sprites.Get(PictureOf(kind))).Sized(height * 0.66f, height);

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/Lantern"), Night, c_SheetHeight) { Close = Close };
        foreach (
            var (x, y, size, kind) in ((float, float, float, int)[])
                [
                    (84, 320, 100, ThingId.RoundLantern),
                    (672, 330, 116, ThingId.StarLantern),
                    (626, 548, 76, ThingId.PumpkinLantern),
                    (122, 560, 70, ThingId.BambooLantern),
                ]
        )
        {
            // The glow is 2.8 sizes wide and begins 1.4 sizes before the lamp's centre, so both
            // share a centre. For the first entry, at (84, 320) with size 100, it begins at (-56,
            // 180) and is 280 wide.
            m_Page.Scene.With(
                Ui.Glow(0, Theme.Buy).FromTopLeft(x - size * 1.4f, y - size * 1.4f, size * 2.8f),
                Lamp(kind, size).CenteredAt(x, y).Bobbing(16, 2 + size / 60)
            );
        }

        m_Page.Scene.With(
            Ui.Glow(0, Theme.Buy.Lighten(0.2f)).FromTopLeft(65, 110, 620),
            new UINode("Lantern", 320, c_LampHeight).As(out lanternParent),
            new ElfView(Species.Glimmerly, ElfBody.Cute, 206).StandingAt(130, 800),
            new ElfView(Species.Petalpip, ElfBody.Cute, 206).StandingAt(620, 800)
        );
        m_Page.Overlay.With(
            new RoundButton(CurrencyType.MainPlotCoin.Picture, Texts.Get("UI/Lantern/Heard"), Theme.Calm)
                .OnClicked(LogBtnOnClick)
                .Named("LogBtn")
                .FromTopLeft(28, 132)
                .WithRedDot(2, 2, Lanterns.StartNode, "UI"),
            HelpButton.To("Lantern", Texts.Get("Common/Rules")).FromTopLeft(646, 132)
        );
        m_Page.Scene.With(
            Ui.Text("", Role.Label, 0.5f).As(out lanternName).FromTopLeft(175, 640, 400, 44),
            Ui.Pill(CurrencyType.Bless.Picture, "+000", 46).As(out addCount).CenteredAt(375, 706)
        );
        // LanternMake, LanternWrite and LanternNoTimes all cover the part of the sheet from 220 to
        // 370. Nothing but the flags in RefreshState keeps them from being drawn over each other,
        // so another block placed here needs its own flag there.
        m_Page.Sheet.With(
            new UINode("Kinds", 710, 132).As(out m_Kinds).FromTopLeft(20, -44),
            Ui.Stack(
                    Ui.Padlock(54).AtAnchor(0.5f, 1, 0, -6).As(out lockObj),
                    Ui.Paragraph("", Role.Body, 0.5f).As(out descTxt).Stretched(0, 0, 0, 66)
                )
                .As(out m_Words),
            new UINode("LanternMake", 662, 190).As(out LanternMake).FromTopLeft(44, 190, 662, 190),
            Ui.Stack(
                    new Button("Paper")
                        .OnClicked(() => lanternInput.Focus())
                        .FromTopLeft(0, 0, 662, 176)
                        .With(
                            new Surface("Slip", PageSurfaces.Slip, 24).Stretched(),
                            Ui.Paragraph("", Role.Heading, 0.5f).As(out m_Wish).Stretched(40, 40, 40, 22),
                            Ui.Text("", Role.Tiny, 1).As(out inputCount).Sized(100, 26).AtAnchor(1, 0, -24, 14)
                        ),
                    new InputField(Texts.Get("UI/Lantern/WriteWish")) { CharacterLimit = MaxWishLength }
                        .As(out lanternInput)
                        .FromTopLeft(0, 192, 662, 68)
                )
                .As(out LanternWrite)
                .FromTopLeft(44, 112, 662, 270),
            Ui.Paragraph(Texts.Get("UI/Lantern/OneANight"), Role.Heading, 0.5f).As(out LanternNoTimes).FromTopLeft(60, 220, 630, 150)
        );
        lanternInput.Changed += lanternInputChanged;
        // The three buttons share one place. Their conditions in RefreshState exclude each other,
        // so at most one is visible, and none is once tonight's lantern has been released.
        var buttons = m_Page.SetButtons(Ui.Stack());
        makeBtnObj = buttons.Add(Ui.Button(Texts.Get("UI/Lantern/Make"), Theme.Buy, MakeBtnOnClick).Named("MakeBtn").Stretched());
        m_Release = buttons.Add(Ui.Button(Texts.Get("UI/Lantern/LetGo"), Theme.Go, ExileBtnOnClick).Named("ExileBtn").Stretched());
        LanternLock = buttons.Add(
            Ui.Button(Texts.Get("UI/Lantern/SomethingMissing"), Theme.Off, FindMaterial).Named("LanternLock").Stretched()
        );
        // Takes the presses while a new lantern swings, so that another kind can't be chosen
        // before the animation ends with RefreshPage(false), which doesn't replace the picture.
        clickMask = m_Page.Add(new UINode("clickMask") { IsPressTarget = true }.Stretched()).Hidden();
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        // Only active nodes take part in the fade-in.
        m_Page.ActiveSelf = true;
        base.OnOpen(userData);
        // The callback that hides the mask belongs to an animation tied to WhileOpen, so it may
        // not have run if the form was closed halfway.
        clickMask.ActiveSelf = false;
        // The lantern may still have been swinging when the form was closed.
        lanternParent.CenteredAt(375, 420).LocalEulerAngles = Vector3.Zero;
        // True sorts before false here and the sort is stable, so unlocked kinds come first and
        // each group keeps the order of the table. With rows 1, 2, 3, 4 and kinds 2 and 4
        // unlocked, the result is 2, 4, 1, 3.
        int[] kinds =
        [
            .. Tables.DTLanternDef.DataList.Select(static row => row.ID).OrderByDescending(Lanterns.LanternUnlockIDList.Contains),
        ];
        // Starts on a kind that is already made, so that the player can go on to write, or else on
        // the first picture. kinds[0] is evaluated in both cases, so the table must have at least
        // one row.
        curChooseID = kinds.FirstOrDefault(Lanterns.LanternMadeIDList.Contains, kinds[0]);
        ShowKinds(kinds);
        RefreshPage(true);
        // While the form is open, the player may get materials or another kind of lantern, and a new day may begin.
        Follow<GainsAppliedEventArgs>(RefreshState);
        // Uses the array sorted at opening, so a kind unlocked meanwhile turns from silhouette to
        // picture without moving. RefreshState is called and not RefreshPage, because the latter
        // would wipe a wish that is being written.
        Follow<LanternsChangedEventArgs>(() =>
        {
            ShowKinds(kinds);
            RefreshState();
        });
    }

    private void ShowKinds(int[] kinds)
    {
        m_Kinds.DestroyChildren();
        // curChooseID must be in kinds, since its index there selects the toggle. A choice is 720
        // / count - 10 wide: four kinds get 170 each, 680 together, which leaves 30 of the node's
        // 710 for three gaps of 10.
        m_Kinds.Add(
            Ui.ToggleRow(Array.IndexOf(kinds, curChooseID), i => LanternOnChoose(kinds[i]), [.. kinds.Select(LanternChooseItem)])
                .Stretched()
        );
    }

    // Lanterns that the player can't make yet are shown as a silhouette.
    private static Choice LanternChooseItem(int kind) =>
        new(
            Lanterns.LanternUnlockIDList.Contains(kind) ? Lamp(kind, 106) : Ui.Locked(PictureOf(kind), 104),
            "",
            720f / Tables.DTLanternDef.DataList.Count - 10,
            128
        );

    /// <summary>
    /// Reloads the whole page, so changing the kind also clears a wish that was begun.
    /// </summary>
    private void LanternOnChoose(int kind)
    {
        curChooseID = kind;
        RefreshPage(true);
    }

    /// <summary>
    /// With needReload false the lamp node is kept, so the lantern that has just stopped swinging
    /// isn't swapped for a new one. The text, the input and the state are refreshed in both cases.
    /// </summary>
    private void RefreshPage(bool needReload)
    {
        if (needReload)
        {
            lanternParent.DestroyChildren();
            lanternParent.Add(Lamp(curChooseID, c_LampHeight).AtAnchor(0.5f, 0.5f).Bobbing(14, 2.2f));
        }

        lanternName.Value = GameResourceMgr.GetResourceName(curChooseID);
        addCount.GetInChildren<Text>()!.Value = $"+{Tables.DTLanternDef[curChooseID].BasicBless}";
        lanternInput.Value = "";
        // Called directly, so that the counter and the preview are reset whether or not setting
        // the value raises Changed.
        lanternInputChanged("");
        RefreshState();
    }

    // Shows one of several states, in this order of priority.
    private void RefreshState()
    {
        var row = Tables.DTLanternDef[curChooseID];
        bool isUsed = Lanterns.PlayerLanternInfo.IsTodayRecordLantern == 1;
        bool isMade = Lanterns.LanternMadeIDList.Contains(curChooseID);
        bool isKnown = Lanterns.LanternUnlockIDList.Contains(curChooseID);
        bool canPay = GameResourceMgr.SatisfyResourceNum(row.ProductNeeded);
        // Writing and releasing need a made lantern and an unused night. The needs appear for a
        // kind that is known but not made, and canPay then chooses between the make button and the
        // one that leads to the missing material.
        LanternWrite.ActiveSelf = m_Release.ActiveSelf = !isUsed && isMade;
        LanternMake.ActiveSelf = !isUsed && !isMade && isKnown;
        makeBtnObj.ActiveSelf = LanternMake.ActiveSelf && canPay;
        LanternLock.ActiveSelf = LanternMake.ActiveSelf && !canPay;
        // Once tonight's lantern is gone, a known or made kind gives way to the OneANight text,
        // while a kind that is neither still shows how to unlock it. LanternNoTimes depends on
        // this flag, so it has to be set afterwards.
        m_Words.ActiveSelf = !isMade && !(isUsed && isKnown);
        LanternNoTimes.ActiveSelf = isUsed && !m_Words.ActiveSelf;
        lockObj.ActiveSelf = !isKnown;
        descTxt.Value = isKnown ? Tables.DTItemDef[curChooseID].Desc : Texts.Get(row.UnlockDesc);
        // Without a name above it, the description is in the middle of the sheet.
        m_Words.FromTopLeft(60, isKnown ? 118 : 220, 630, 160);
        // For a known kind, 90 of the block's 160 stay free, so the text ends at 118 + 70 = 188,
        // just above LanternMake at 190. For an unknown kind, 66 are kept for the padlock.
        descTxt.Stretched(0, isKnown ? 90 : 0, 0, isKnown ? 0 : 66);
        // The owned amounts are read when the row is created, so the row is made anew at each
        // refresh.
        LanternMake.DestroyChildren();
        LanternMake
            .Add(
                Ui.Row([
                        .. row.ProductNeeded.Select(static part =>
                            Needs.Create(part.ID, GameResourceMgr.GetResourceNum(part.ID), part.Num, 124)
                        ),
                    ])
                    .Stretched()
            )
            .MainAlign = Align.Center;
    }

    // Leads to the first thing that is missing.
    private void FindMaterial() =>
        GameResourceMgr.SatisfyResourceNum(Tables.DTLanternDef[curChooseID].ProductNeeded, isShowItemAccess: true);

    /// <summary>
    /// The answer may come after the form has closed, so Available is checked before a node is
    /// touched. Raising the mask and starting the animation belong together, because the end of the
    /// animation is what lowers the mask.
    /// </summary>
    private void MakeBtnOnClick() =>
        Lanterns.C_FESTIVE_LANTERN_MAKE(
            curChooseID,
            () =>
            {
                if (Available)
                {
                    clickMask.ActiveSelf = true;
                    PlayLanternAnima();
                }
            }
        );

    // The lantern drops, and swings until it hangs still.
    private void PlayLanternAnima()
    {
        // Each step is set relative to this resting place, not to the position before it. The last
        // offset is 0, so the lantern ends where it began.
        var place = lanternParent.LocalPosition;
        float last = 0;
        var moves = WhileOpen.Sequence();
        foreach (var (y, seconds) in ((float, float)[])[(-5, 0.16f), (2, 0.2f), (-1, 0.2f), (1, 0.2f), (-0.5f, 0.2f), (0, 0.1f)])
        {
            float from = last;
            // The offsets are multiplied by 6: the first step goes from 0 to -30 in 0.16 seconds,
            // the second from there to 12. All six take 1.06 seconds.
            moves.Append(WhileOpen.Tween(from, y, seconds, to => lanternParent.LocalPosition = place + new Vector3(0, to * 6, 0)));
            last = y;
        }

        last = 0;
        var turns = WhileOpen.Sequence();
        foreach (var (degrees, seconds) in ((float, float)[])[(2, 0.16f), (-2, 0.2f), (0, 0.14f)])
        {
            turns.Append(WhileOpen.Tween(last, degrees, seconds, to => lanternParent.LocalEulerAngles = new Vector3(0, 0, to)));
            last = degrees;
        }

        // Attached to moves because it is the longer sequence, 1.06 seconds against 0.5 for turns,
        // so both are over when the mask goes. If the turns are ever made longer, this has to move
        // to them.
        moves.AppendCallback(() =>
        {
            clickMask.ActiveSelf = false;
            RefreshPage(false);
        });
        Effects.PlayInForm("Lantern/LanternBlessEff", lanternParent, Vector2.Zero);
    }

    private void lanternInputChanged(string text)
    {
        // Length counts UTF-16 units, so an emoji made of a surrogate pair counts as two.
        inputCount.Value = $"{text.Length}/{MaxWishLength}";
        // Escaped, so that markup typed by the player appears as plain text in the preview.
        m_Wish.Value = Markup.Escape(text);
    }

    private void ExileBtnOnClick()
    {
        // Read once, so that the text sent is the text that was checked, even if the field changes
        // in between. Trim serves only the test for an empty wish; spaces at the ends are sent.
        string wish = lanternInput.Value;
        if (wish.Trim() == "")
        {
            TipsForm.ShowMessage(Texts.Get("UI/Lantern/Note/NoteNumLeast"));
            lanternInput.Focus();
            return;
        }

        SensitiveWords.Instance.AsyncSensitiveCheck(
            wish,
            isAllowed =>
            {
                if (!Available)
                {
                    return;
                }

                if (!isAllowed)
                {
                    lanternInput.Value = "";
                    lanternInputChanged("");
                    GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
                    return;
                }

                // Copied so that the request, the analytics and the flight all use the same kind.
                int kind = curChooseID;
                Lanterns.C_FESTIVE_LANTERN_EXILE(
                    kind,
                    wish,
                    () =>
                    {
                        ThinkingAnalyticsMgr.LanternResult(kind);
                        // The form becomes invisible, but still prevents touches on the map.
                        m_Page.ActiveSelf = false;
                        Alpha = 0;
                        // The form stays open during the flight. It closes, and the message
                        // appears, only when this callback runs; OnOpen makes the page active
                        // again for the next time.
                        Lanterns.ExileLantern(
                            kind,
                            () =>
                            {
                                Close();
                                TipsForm.ShowMessage(Texts.Get("UI/Lantern/Released"));
                            }
                        );
                    }
                );
            }
        );
    }

    /// <summary>
    /// The record form reads LanternManager.Records as soon as it opens, so the request comes first
    /// and the form is opened from its callback.
    /// </summary>
    private static void LogBtnOnClick() =>
        Lanterns.C_FESTIVE_LANTERN_RECORD(static () => GameEntry.UI.OpenUIForm(UIFormId.LanternRecordForm));
}
