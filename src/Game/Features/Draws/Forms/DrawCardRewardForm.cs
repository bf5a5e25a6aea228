/*
 * Reveals the manager's latest results step by step. ProcessItems takes the result at
 * currentIndex, SetRewardData places it and moves the index on, and ScheduleNextItem calls
 * ProcessItems again after a pause. For a special prize the callback of its own form continues the
 * chain. Once m_IsHasty is set, the loop places all that is left in one go. The buttons to draw
 * again or to close replace the hurry button only at the end.
 */
namespace Vantry.Game;

/// <summary>Shows the results of a draw one after the other: the best one in the middle, the others on a scroll.</summary>
public sealed class DrawCardRewardForm : UGuiForm
{
    /// <summary>
    /// Places 0 to 3 stand at x 144, 298, 452 and 606. PlaceOf puts the others in the lower row,
    /// from 115 in steps of 130, so place 8 is at 115 + 4 * 130 = 635.
    /// </summary>
    private const int c_UpperRowPlaces = 4;
    private const float processInterval = 0.4f;
    private const float c_ThingSize = 122;

    private ScenePage m_Page = null!;
    private UINode m_Behind = null!;
    private UINode m_Things = null!;
    private UINode m_Scroll = null!;
    private UINode m_Down = null!;
    private TextButton BtnContinue = null!;
    private Button m_Hurry = null!;
    /// <summary>
    /// The next result to show. Only SetRewardData moves it on, which keeps any result from being
    /// placed twice.
    /// </summary>
    private int currentIndex;
    private int m_Best;
    /// <summary>
    /// Stays true until the form is opened again.
    /// </summary>
    private bool m_IsHasty;

    /// <summary>
    /// Read from the manager at each use, so the list must not change while results are still being
    /// revealed.
    /// </summary>
    private static List<ResItem> Drawn => DrawCardManager.Instance.CurrentRewardList;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", new UINode("Behind").As(out m_Behind).Stretched());
        m_Page.CloseButton.ActiveSelf = false;
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(5, 60, 740),
            new Surface("Scroll", ShopSurfaces.Scroll, 12).As(out m_Scroll).FromTopLeft(16, 676, 718, 490),
            new UINode("Things").As(out m_Things).Stretched()
        );
        BtnContinue = m_Page.SetButtons(
            Ui.Button("", Theme.Buy, DrawCard).Named(nameof(BtnContinue)),
            Ui.Button(Texts.Get("Common/Btn/Lovely"), Theme.Calm, Close).OnEscape().Named("BtnClose").Sized(260, 76)
        );
        // The parent of both buttons, so that they can be shown and hidden together.
        m_Down = (UINode)BtnContinue.Parent!;
        // The click only sets the flag. The next run of ProcessItems, at most one interval away
        // unless a special prize is on show, notices it.
        m_Page.Add(new Button("BtnHurry").OnClicked(() => m_IsHasty = true).OnEscape().As(out m_Hurry).Stretched());
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        currentIndex = 0;
        m_IsHasty = DrawCardManager.IsAma;
        // Takes the first of equals: qualities 3, 5 and 5 give index 1. For an empty list it is
        // -1.
        m_Best = Drawn.FindIndex(static each => QualityOf(each) == Drawn.Max(QualityOf));
        m_Scroll.ActiveSelf = Drawn.Count > 1;
        if (DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId) is { } pool)
        {
            m_Behind.Add(Backdrops.Picture("DrawCards/Place/" + pool.PoolsIcon).Stretched());
            m_Page.Sign.SetTitle(pool.Name);
            BtnContinue.ShowPrice(Texts.Get("UI/DrawCard/DrawMore", Drawn.Count), pool.Tickets, Drawn.Count);
        }

        // Each of the other results has a dish.
        for (int i = 0; i < Drawn.Count - 1; i++)
        {
            var (x, y) = PlaceOf(i);
            m_Things.Add(
                new Surface("Dish", PageSurfaces.Dish) { Color = Theme.PaperLine, Alpha = 0.7f }.FromTopLeft(x - 54, y - 24, 108, 42)
            );
        }

        // Has to come before ProcessItems, which in haste can reach its end within this call and
        // show the buttons.
        SetDownActive(false);
        ProcessItems();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Things.DestroyChildren();
        m_Behind.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // The places on the scroll.
    private static (int X, int Y) PlaceOf(int index) =>
        index < c_UpperRowPlaces ? (144 + index * 154, 864) : (115 + (index - c_UpperRowPlaces) * 130, 1062);

    private static int QualityOf(ResItem item) => (int)GameEntry.ConfigTable.Tables.GetItemQuality(item.ConfigId);

    /// <summary>
    /// Either the buttons or the hurry button is active, so Escape closes the form only after all
    /// results are shown.
    /// </summary>
    private void SetDownActive(bool isOn)
    {
        m_Down.ActiveSelf = isOn;
        m_Hurry.ActiveSelf = !isOn;
    }

    // A special prize is first presented in a form of its own, unless the player skips that.
    private void ProcessItems()
    {
        // Goes round more than once only in haste. Otherwise each run places or presents one
        // result and returns, and a later call continues.
        while (currentIndex < Drawn.Count)
        {
            var item = Drawn[currentIndex];
            if (item.m_specialshow && !m_IsHasty)
            {
                GameEntry.UI.OpenUIForm(
                    UIFormId.DrawCardQualityDisplayForm,
                    new SpecialShowDrawcardParam(
                        item,
                        isHasty =>
                        {
                            // This form may be gone by the time the other one closes, and then
                            // nothing more may be placed. The |= keeps a hurry that was asked for
                            // earlier.
                            if (Available)
                            {
                                m_IsHasty |= isHasty;
                                SetRewardData(item);
                                ScheduleNextItem();
                            }
                        }
                    )
                );
                return;
            }

            SetRewardData(item);
            if (!m_IsHasty)
            {
                ScheduleNextItem();
                return;
            }
        }

        // Reached only when every result has been placed.
        SetDownActive(true);
        if (Drawn.Count > 1)
        {
            GuideManager.Instance.CheckGuide(GuideID.ModelGuide_DrawCard_FreeTem_Plot, GuideID.None);
        }
    }

    /// <summary>
    /// Hangs on WhileOpen, so the chain ends when the form closes.
    /// </summary>
    private void ScheduleNextItem() => WhileOpen.Delay(m_IsHasty ? 0 : processInterval, ProcessItems);

    /// <summary>
    /// The item must be the one at currentIndex, because the place is worked out from the index
    /// alone.
    /// </summary>
    private void SetRewardData(ResItem item)
    {
        int index = currentIndex++;
        int quality = QualityOf(item);
        if (index == 0)
        {
            WhileOpen.OpenUIEffect("Effect/Common/CongratEff", new UIEffectItemParam { parent = m_Things });
        }

        // With the best result at index 2, results 0 and 1 keep places 0 and 1, while 3 and 4 move
        // up to places 2 and 3. That is why OnOpen lays out one dish fewer than there are results.
        bool isBest = index == m_Best;
        // The other results close the gap that the best one leaves.
        // A single result stands in the middle of the form.
        var (x, y) = isBest ? (375, Drawn.Count > 1 ? 560 : 820) : PlaceOf(index > m_Best ? index - 1 : index);
        var color = Theme.Quality[quality];
        UINode thing = new("Thing");
        // Added before the thing, so that the effect appears behind it.
        UINode light = m_Things.Add(new UINode("EffectParent", 1, 1).CenteredAt(x, y - 20));
        string name = GameResourceMgr.GetResourceName(item.ConfigId) + (item.m_ItemCount > 1 ? $" ×{item.m_ItemCount}" : "");
        if (isBest)
        {
            bool isElf = GameEntry.ConfigTable.Tables.GetConfigIdType(item.ConfigId) == ConfigIdType.ElfId;
            var words = Ui.Row(Ui.QualityBadge(quality, 40), Ui.OutlinedText(name, 34, color.Darken(0.6f)));
            words.MainAlign = Align.Center;
            m_Things.With(Ui.Hero(thing.Sized(isElf ? 400 : 240), quality, 300).StandingAt(x, y), words.FromTopLeft(125, y + 62, 500, 50));
        }
        else
        {
            // The coloured disc has the same place and size as the plain dish from OnOpen and
            // covers it.
            m_Things.With(
                Ui.Glow(0, color.Lighten(0.2f)).FromTopLeft(x - 72, y - 122, 144),
                new Surface("Disc", PageSurfaces.Dish) { Color = color.Lighten(0.4f) }.FromTopLeft(x - 54, y - 24, 108, 42),
                thing.Sized(c_ThingSize).CenteredAt(x, y - 54),
                Ui.Text(name, Role.Tiny, 0.5f).FromTopLeft(x - 64, y + 24, 128, 28)
            );
        }

        WhileOpen.OpenUIEntity(item.ConfigId, new UIEntityItemParam { parent = thing, IsLerp = !m_IsHasty });
        // In haste many results are placed at once, so their effects and sounds are left out.
        if (!m_IsHasty)
        {
            WhileOpen.OpenUIEffect(
                UIExtension.GetQualityDrawCardSpritePath(quality),
                new UIEffectItemParam { parent = light, Scale = isBest ? 2 : 1 }
            );
            PlayUISound(SoundId.DrawCard);
        }
    }

    // The form closes, since the next result opens it again.
    private void DrawCard()
    {
        // Draws as many as last time, so ten results lead to ten more. If the draw is refused, the
        // form stays open with its results.
        if (DrawCardManager.Instance.Drawcard(Drawn.Count))
        {
            Close();
        }
    }
}
