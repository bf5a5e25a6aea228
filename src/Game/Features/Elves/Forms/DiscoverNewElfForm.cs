/*
 * Builds a full page and a small card together, and OnOpen shows one of them, depending on whether
 * the first elf of the group is already known. ShowGift, FillCard and CloseWhenRead build on that
 * choice and run after it. A closing through Close counts as seen, while one that goes past it
 * doesn't. From this, and from a gift that still lies on the card, OnClose decides whether to call
 * LeaveGift, to mark the elves as introduced or to queue them again.
 */
namespace Vantry.Game;

/// <summary>
/// Introduces an elf that the player has met for the first time, with a gift for showing it to friends. If the player already knows the
/// kind, from a lower level or from the draw or merge that has brought it, a small card introduces all new elves together, and the game
/// goes on meanwhile.
/// </summary>
public sealed class DiscoverNewElfForm : UGuiForm
{
    /// <summary>
    /// The player level from which the gift for sharing is offered.
    /// </summary>
    private const int c_ShareLevel = 2;
    /// <summary>
    /// With 9 different names the card lists the first 7 and "...", while 8 names still appear in
    /// full.
    /// </summary>
    private const int c_MaxNames = 8;
    private const float c_BelowPurses = -136;
    private const float c_ReactionSeconds = 0.3f;
    private const float c_ReadingSeconds = 3.5f;
    private const float c_CardWidth = 580;

    private UINode m_ObjMain = null!;
    private UINode m_IconParent = null!;
    private UINode m_ImageQuality = null!;
    private UINode m_Share = null!;
    private UINode m_ShareItemImg = null!;
    private UINode m_Card = null!;
    private UINode m_CardIcon = null!;
    private UINode m_CardShare = null!;
    private UINode m_CardGift = null!;
    private UINode m_BtnShare = null!;
    private UINode m_BtnCard = null!;
    private Text m_TxtName = null!;
    private Text m_TxtDesc = null!;
    private Text m_ShareText = null!;
    private Text m_CardName = null!;
    private Text m_CardDesc = null!;
    private Text m_CardNames = null!;
    /// <summary>
    /// The elves of this opening. OnBtnShare also compares the reference, to notice that the form
    /// has moved on to another group.
    /// </summary>
    private List<DRElfConfig> m_Elves = [];
    /// <summary>
    /// Set only by Close and reset at each opening, so it stays false if the form is closed in
    /// another way.
    /// </summary>
    private bool m_IsSeen;
    /// <summary>
    /// The serial id of the last share view, which keeps a second tap from opening another one.
    /// </summary>
    private int m_ShareView;

    /// <summary>
    /// Follows the layout that is visible, so it is right only after OnOpen has chosen between page
    /// and card.
    /// </summary>
    public override bool IsModeless => m_Card.ActiveSelf;

    // The form of a building often stays open for long, and the card would cover it.
    private static bool IsBuildingFormOpen => GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm is UGuiForm { ClosesWithMap: true };

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/NewElf/Title"), Scenery.Garden, 440) { MinHeight = 300 };
        // The page is left by a tap on the scene or by the button at the bottom. Both call Close
        // and so count as seen.
        page.CloseButton.ActiveSelf = false;
        page.Scene.With(
            new Rays(Theme.Lamp.Lighten(0.2f)).FromTopLeft(-325, -160, 1400),
            new UINode("Elf").As(out m_IconParent).Stretched(),
            new Button("BtnNext").OnClicked(Close).Stretched()
        );
        page.Overlay.Add(new UINode("Quality").As(out m_ImageQuality).FromTopLeft(57, 185, 130, 130));
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName),
                Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
                new UINode()
                    .Named("Share")
                    .As(out m_Share)
                    .Sized(0, 96)
                    .With(
                        Ui.Button(Texts.Get("UI/NewElf/ShowFriends"), Theme.Calm, OnBtnShare, "MainUI/Function/Friends")
                            .Named("BtnShare")
                            .As(out m_BtnShare),
                        new UINode("Gift").As(out m_ShareItemImg).FromTopLeft(425, 38, 160, 48),
                        Ui.Text("", Role.Tiny, 0.5f).As(out m_ShareText).FromTopLeft(0, 0, 690, 26)
                    )
            )
        );
        page.SetButtons(Ui.Button(Texts.Get("UI/NewElf/WelcomeHome"), Theme.Go, Close));
        return Ui.Stack(
                page.As(out m_ObjMain),
                Ui.Panel()
                    .As(out m_Card)
                    .AtAnchor(0.5f, 1, 0, c_BelowPurses)
                    .With(
                        new Button { Sound = 0 }
                            .OnClicked(Close)
                            .As(out m_BtnCard, "BtnCard")
                            .Stretched()
                            .With(new CloseButton().OnClicked(Close).AtAnchor(1, 1, 14, 14)),
                        new UINode("Icon").As(out m_CardIcon).FromTopLeft(20, 38, 140, 154),
                        Ui.Column(Ui.Text("", Role.Body).As(out m_CardName), Ui.Paragraph("", Role.Note).As(out m_CardDesc))
                            .FromTopLeft(166, 30, 390, 114),
                        Ui.Paragraph("", Role.Tiny, 0.5f).As(out m_CardNames).FromTopLeft(25, 128, 530, 50),
                        new UINode()
                            .Named("Share")
                            .As(out m_CardShare)
                            .With(
                                Ui.Button(Texts.Get("UI/NewElf/ShowFriends"), Theme.Calm, OnBtnShare)
                                    .Named("BtnShare")
                                    .FromTopLeft(0, 0, 250, 52),
                                new UINode("Gift").As(out m_CardGift).FromTopLeft(262, 2, 130, 48)
                            )
                    )
            )
            .Stretched();
    }

    protected override void OnOpen(object? userData)
    {
        // Anything but an elf gives an empty group. Then the card stays hidden, and the form
        // closes itself below.
        m_Elves = userData is DRElfConfig next ? ElfListManager.Instance.GetIntroductionGroup(next) : [];
        // The first elf decides for the whole group. This has to be set before anything here reads
        // IsModeless.
        m_Card.ActiveSelf = m_Elves is [var first, ..] && ElfListManager.Instance.IsKnown(first);
        m_ObjMain.ActiveSelf = !m_Card.ActiveSelf;
        m_IsSeen = false;
        base.OnOpen(userData);
        if (m_Elves is not [var elf, ..])
        {
            // Closes by way of a delay of 0 instead of from within OnOpen itself.
            WhileOpen.Delay(0, Close);
            return;
        }

        m_TxtName.Value = $"{elf.Name} {Texts.Get("Common/Level1", elf.Level)}";
        m_TxtDesc.Value = elf.Desc;
        // Comes before CloseWhenRead, which reads from the visible share row whether there is a
        // gift to wait for.
        ShowGift();
        if (IsModeless)
        {
            FillCard();
            // A tap in the first moment doesn't close the card, since it was meant for what was there before.
            m_BtnCard.ActiveSelf = false;
            WhileOpen.Delay(c_ReactionSeconds, () => m_BtnCard.ActiveSelf = true);
            CloseWhenRead();
            return;
        }

        m_ImageQuality.Add(
            Ui.Picture(UIExtension.GetQualitypjSpritePath((int)elf.Quality), 130).AtAnchor(0.5f, 0.5f).Explained("Tips/Quality")
        );
        var hero = m_IconParent.Add(Ui.Hero(new ElfView(elf.FigureName, ElfBody.Cute, 600), (int)elf.Quality, 460).StandingAt(375, 842));
        // The hero starts at size zero and grows to full size, going a little beyond it on the
        // way.
        hero.LocalScale = Vector3.Zero;
        hero.ScaleTo(1, 0.5f).SetEase(Eases.OutBack);
        Effects.PlayInForm("MergeJuElfEff", m_IconParent.Add(new UINode("Effect", 1, 1).CenteredAt(375, 560)));
    }

    /// <summary>
    /// Closes the form because the player has seen it. If it is closed by something else, such as a tap elsewhere, the form of a building
    /// or a journey, it opens once more later.
    /// </summary>
    public override void Close()
    {
        // Has to be set before the base closes the form, since OnClose reads it.
        m_IsSeen = true;
        base.Close();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // OnOpen and FillCard add new figures each time, so the old ones have to go here.
        m_IconParent.DestroyChildren();
        m_ImageQuality.DestroyChildren();
        m_CardIcon.DestroyChildren();
        if (!isShutdown)
        {
            // Only the card puts its gift into m_CardGift, so a child there means that the card
            // was closed with the gift not yet taken. The full page keeps its gift in
            // m_ShareItemImg, and closing it leads to MarkIntroduced. So does a card whose gift
            // OnPaid has removed.
            if (m_IsSeen && m_CardGift.ChildCount > 0)
            {
                ElfListManager.Instance.LeaveGift(m_Elves);
            }
            else if (m_IsSeen)
            {
                ElfListManager.Instance.MarkIntroduced(m_Elves);
            }
            else if (Input.WasReleasedThisFrame || IsBuildingFormOpen || !GameEntry.UI.IsIdle(UIGroupId.Loading))
            {
                m_Elves.ForEach(static elf => ElfListManager.Instance.QueueIntroduction(elf));
            }

            GuideManager.Instance.CheckNewUserGuide_CloseDiscoverNewElfForm();
        }
    }

    // Several elves stand in a row, with their names below them.
    private void FillCard()
    {
        bool isAlone = m_Elves.Count == 1;
        m_Card.Sized(c_CardWidth, isAlone ? 232 : 258);
        m_CardShare.FromTopLeft(isAlone ? 166 : 95, isAlone ? 152 : 180, 390, 52);
        if (isAlone)
        {
            // Copies the texts of the page, so OnOpen has to fill those first.
            m_CardName.Value = m_TxtName.Value;
            m_CardDesc.Value = m_TxtDesc.Value;
        }
        else
        {
            m_CardName.Value = "";
            m_CardDesc.Value = "";
        }

        // Elves of one name at several levels are listed once, though each of them still gets its
        // own figure.
        string[] names = isAlone ? [] : [.. m_Elves.Select(static elf => elf.Name).Distinct()];
        m_CardNames.Value = string.Join(" · ", names.Length > c_MaxNames ? [.. names.Take(c_MaxNames - 1), "..."] : names);
        // The figures stand 140 apart, or closer if the row would get too wide: 4 elves keep 140,
        // and 6 elves get 440 / 5 = 88. For a single elf this divides by zero, but in floating
        // point that gives infinity, so the minimum is 140 and the loop multiplies it by 0.
        float step = MathF.Min(140, (c_CardWidth - 140) / (m_Elves.Count - 1));
        // Centres the row on the card. The icon node begins 20 from the left edge, hence the 40.
        // With 6 elves the first stands at (540 - 440) / 2 = 50 and the last at 490.
        float first = isAlone ? 70 : (c_CardWidth - 40 - step * (m_Elves.Count - 1)) / 2;
        for (int i = 0; i < m_Elves.Count; i++)
        {
            m_CardIcon.Add(
                new ElfView(m_Elves[i].FigureName, ElfBody.Cute, isAlone ? 150 : 100).StandingAt(first + i * step, isAlone ? 152 : 90)
            );
        }
    }

    private void ShowGift()
    {
        // Clears what an earlier opening has left, and puts the share button back in the middle
        // for the case without a gift.
        RemoveGift();
        var share = GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(Share.NewElf);
        m_Share.ActiveSelf = m_CardShare.ActiveSelf = share?.ShareReward != null && UserDataManager.Instance.GetLevel() >= c_ShareLevel;
        if (m_Share.ActiveSelf)
        {
            m_ShareText.Value = Texts.Get(share!.RewardTxt);
            // Moves the button to the left, to make room for the gift beside it.
            m_BtnShare.FromTopLeft(95, 30, 310, 64);
            (IsModeless ? m_CardGift : m_ShareItemImg).Add(
                Ui.Pill(UIExtension.GetUIEntityAssetName(share.ShareReward!.ID), $"+{share.ShareReward.Num * m_Elves.Count}")
                    .With(new Button("BtnGift").OnClicked(OnBtnShare).Stretched())
            );
        }
    }

    private void OnBtnShare()
    {
        // Opening the view can take a while, so one that is still loading counts as well.
        if (GameEntry.UISubView.HasUISubView(m_ShareView) || GameEntry.UISubView.IsLoadingUISubView(m_ShareView))
        {
            return;
        }

        // Keeps the group that is shared. The callback may run after m_Elves has changed, and must
        // mark these elves and not the later ones.
        var elves = m_Elves;
        m_ShareView = WhileOpen.OpenUISubView(
            UISubViewId.ShareView,
            new ShareParam(
                this,
                Share.NewElf,
                [.. elves.Select(static elf => elf.ID)],
                () =>
                {
                    ElfListManager.Instance.MarkIntroduced(elves);
                    // The form may show other elves by now.
                    if (m_Elves == elves)
                    {
                        OnPaid();
                    }
                },
                IsModeless ? m_Card : null
            )
        );
    }

    // Closes the card after some seconds. They don't run while something lies above the card, while the screen is touched, or while the
    // player shares the elves. With a gift they begin when the player goes on with the game, and then the choice of how to share closes.
    private void CloseWhenRead()
    {
        // With a gift the time is infinite, and taking the frame time from it changes nothing, so
        // the card waits until a press outside.
        float left = m_CardShare.ActiveSelf ? float.PositiveInfinity : c_ReadingSeconds;
        WhileOpen.EachFrame(() =>
        {
            if (IsPressedOutside)
            {
                // The minimum starts the countdown of a card with a gift, but never prolongs one
                // that is already running.
                left = MathF.Min(left, c_ReadingSeconds);
                if (GetInChildren<ShareView>() is { } question)
                {
                    GameEntry.UISubView.TryCloseUISubView(question.SerialId);
                }
            }

            if (IsBuildingFormOpen && GetInChildren<ShareView>(true) == null)
            {
                // Goes past Close on purpose: m_IsSeen stays false, and since the building's form
                // is open, OnClose queues the elves for another time.
                GameEntry.UI.CloseUIForm(this);
                return;
            }

            // While one of these conditions fails, the remaining time is kept and not started
            // anew.
            if (
                UIGroup.CurrentUIForm == this
                && GetInChildren<ShareView>(true) == null
                && !Input.IsDown
                && GameEntry.UI.IsIdle(UIGroupId.Loading)
                && GameEntry.UI.IsIdle(UIGroupId.Dialog)
            )
            {
                left -= Clock.Delta;
                if (left <= 0)
                {
                    // Counts as seen. A gift that is still on the card is then handed to
                    // LeaveGift.
                    Close();
                }
            }
        });
    }

    // The gift is shown on a card at the same place, so this one closes.
    private void OnPaid()
    {
        // Has to come before Close, because OnClose takes a child of m_CardGift for a gift not yet
        // taken and would call LeaveGift. The full page stays open, with only the share button
        // left in the row.
        RemoveGift();
        if (IsModeless)
        {
            Close();
        }
    }

    private void RemoveGift()
    {
        m_ShareItemImg.DestroyChildren();
        m_CardGift.DestroyChildren();
        m_ShareText.Value = "";
        m_BtnShare.FromTopLeft(190, 30, 310, 64);
    }
}
