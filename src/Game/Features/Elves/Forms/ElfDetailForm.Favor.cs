/*
 * Shows the likes, the friendship and the giftable items of the current elf, and sends the gifts.
 * AskForGifts fills m_CurrentGiftList, and ShowGifts draws it anew whenever the list, the
 * selection or the kind of gift changes. OnGiveGift locks the page until an answer comes, and
 * UpdateGiveComplete then lowers the count in the list without asking for it again. ResetGifts has
 * to run before the first gift, since the lock is closed by default.
 */
namespace Vantry.Game;

// The page with gifts for the elf, and the friendship that they raise.
public partial class ElfDetailForm
{
    private const int c_Likes = 5;

    /// <summary>
    /// The centres of the thoughts around the elf. UpdateElfLikes reads c_Likes of them, so there
    /// must be at least that many.
    /// </summary>
    private static readonly Vector2[] s_ThoughtPlaces = [new(142, 330), new(232, 216), new(375, 176), new(518, 216), new(608, 330)];

    /// <summary>
    /// What the player can give, with liked items first. It is kept up to date even while another
    /// tab is shown.
    /// </summary>
    private readonly List<(int ConfigId, int Count)> m_CurrentGiftList = [];
    private ElfView m_GoodOpinionIcon = null!;
    private UINode m_ElfLikes = null!;
    private UINode m_GoodOpinionLoad = null!;
    private GridBox m_GiveAdapter = null!;
    private Text m_DailyText = null!;
    private Text m_TxtNoFood = null!;
    private TextButton m_BtnGive = null!;
    private TextButton m_BtnIsland = null!;
    private Tab m_ToggleSelectGift = null!;
    /// <summary>
    /// The chosen item, or 0 for none.
    /// </summary>
    private int m_CurrentSelectedItemConfigId;
    /// <summary>
    /// False while a gift is under way. Neither choosing nor giving works then.
    /// </summary>
    private bool m_CanClickGiveGiftBtn;

    private static int CanGiveCount => ElfListManager.GetPresentsLeft(Elves.CurrentInfo);
    private static bool IsFull => ElfListManager.IsFull(Elves.CurrentInfo);

    private void ResetGifts()
    {
        m_CurrentSelectedItemConfigId = 0;
        // Also drops a gift that is still under way: its answer is ignored if it finds the lock
        // open.
        m_CanClickGiveGiftBtn = true;
        m_CurrentGiftList.Clear();
    }

    private ScenePage InitGoodOpinionData()
    {
        // The elf must have a row in the table when this page is built.
        var row = Row!;
        var page = new ScenePage(row.Name, Scenery.Parlour, c_SheetHeight) { Close = Close };
        m_GoodOpinionIcon = new ElfView(row.FigureName, ElfBody.Idle, 380).StandingAt(375, 636);
        m_GiveAdapter = Ui.Grid(124, 121);
        page.Scene.Add(m_GoodOpinionIcon);
        page.Overlay.With(
            new UINode("Likes").As(out m_ElfLikes).Stretched(),
            new UINode("Load").As(out m_GoodOpinionLoad).Stretched(),
            Ui.Button(
                    Texts.Get("UI/ElfDetail/Favor/Level"),
                    Theme.Buy,
                    static () => GameEntry.UI.OpenUIForm(UIFormId.FavorabilityLevelForm),
                    "Particle/heart"
                )
                .Named("m_BtnGoodOpinion")
                .FromTopLeft(14, 548, 236, 60)
                .WithRedDot(8, 8, Chain, ElfListManager.Form, ElfListManager.GoodOpinion, ElfListManager.ElfGoodOpinion),
            Ui.Button("", Theme.Calm, OnOpenOverallFavorabilityForm, "Particle/heart")
                .As(out m_BtnIsland)
                .FromTopLeft(488, 548, 248, 60)
                .WithRedDot(4, 8, Chain, ElfListManager.Form, ElfListManager.GoodOpinion, ElfListManager.UpgradeIsland)
        );
        var kinds = Ui.Tabs(_ => UpdateGiftList(), Texts.Get("UI/ElfDetail/Favor/Presents"), Texts.Get("UI/ElfDetail/Favor/Food"));
        // The first tab holds the presents. Its state alone tells ShowGifts which kind is asked
        // for.
        m_ToggleSelectGift = (Tab)kinds.Children[0];
        page.Sheet.With(
            kinds.FromTopLeft(37, 44, 300, 64),
            Ui.Text("", Role.Note, 1).As(out m_DailyText).FromTopLeft(345, 52, 288, 48),
            new Button("BtnAdd").OnClicked(OnNumAdd).FromTopLeft(645, 54, 44, 44).With(new Surface("Plus", Surfaces.Plus, 4).Stretched()),
            Ui.Scroll(m_GiveAdapter).FromTopLeft(37, 118, 676, 300),
            Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtNoFood).FromTopLeft(117, 210, 516, 80)
        );
        m_GiveAdapter.Padding = new Padding(4, 8, 4, 8);
        page.SetButtons(Ui.Button("", Theme.Go, OnGiveGift).As(out m_BtnGive).Named("BtnGive"));
        // Fills the page at once from what is known. The grid stays empty until AskForGifts has
        // brought a list.
        UpdateElfLikes();
        UpdateFavor();
        ShowGifts();
        return page;
    }

    private void UpdateElfLikes()
    {
        m_ElfLikes.DestroyChildren();
        var likes = Elves.CurrentInfo.Like;
        for (int i = 0; i < c_Likes; i++)
        {
            // The places are centres, so half of the size of 100 is taken off.
            var thought = m_ElfLikes.Add(
                new Surface("Pill", PageSurfaces.Pill).FromTopLeft(s_ThoughtPlaces[i].X - 50, s_ThoughtPlaces[i].Y - 50, 100)
            );
            thought.Add<UINode>(
                i < likes.Count
                    ? Ui.Picture(UIExtension.GetUIEntityAssetName(likes[i])).Stretched(14, 14, 14, 14)
                    : Ui.Text("?", Role.Heading, 0.5f).Stretched()
            );
        }
    }

    private void UpdateFavor()
    {
        var info = Elves.CurrentInfo;
        int needed = Elves.GetElfFavor(info.FavorLevel)?.Favor ?? 0;
        m_GoodOpinionLoad.DestroyChildren();
        // The text with the level has to stay the last child, because UpdateGiveComplete plays its
        // effect there.
        m_GoodOpinionLoad.With(
            new Bar(Theme.Quality[4])
            {
                FillAmount = IsFull ? 1 : (float)info.Favor / needed,
                Caption = IsFull ? Texts.Get("UI/LevelExplain/LevelMax") : $"{info.Favor}/{needed}",
            }.FromTopLeft(150, 642, 470, 34),
            Ui.Picture("Particle/heart", 96).CenteredAt(132, 656),
            Ui.OutlinedText($"{info.FavorLevel}", 36, Theme.Alarm.Darken(0.5f)).FromTopLeft(92, 630, 80, 48)
        );
        m_DailyText.Value = Texts.Get("UI/ElfDetail/Favor/Addtime", CanGiveCount, ElfListManager.DailyGiftTimesLimit);
        m_BtnIsland.Label = Elves.CanUpgradeIslandLevel
            ? Texts.Get("UI/ElfDetail/Favor/IslandFavorUpgrade")
            : $"{Texts.Get("UI/ElfDetail/Favor/IslandFavor")} {UserDataManager.Instance.GetIslandElfFavorLevel()}";
        m_BtnIsland.Color = Elves.CanUpgradeIslandLevel ? Theme.Go : Theme.Calm;
    }

    private static void OnOpenOverallFavorabilityForm()
    {
        // Looks at the state at the time of the tap, by the same condition that chose the label
        // and colour of the button.
        if (Elves.CanUpgradeIslandLevel)
        {
            Elves.OnELF_UP_FAVOR_LEVEL();
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.OverallFavorabilityForm);
        }
    }

    private void AskForGifts() =>
        Elves.ELF_SPECIES_GIFT_LIST(gifts =>
        {
            // The form may have been closed before the list arrives.
            if (!Available)
            {
                return;
            }

            m_CurrentGiftList.Clear();
            // True sorts above false, so liked items come first, and the sorting is stable, so the
            // rest keeps its order. If B and D are liked, A, B, C, D becomes B, D, A, C.
            m_CurrentGiftList.AddRange(
                gifts
                    .OrderByDescending(static gift => Elves.CurrentInfo.Like.Contains(gift.ItemConfigId))
                    .Select(static gift => (gift.ItemConfigId, gift.Quantity))
            );
            // The choice survives a new list only if the item is still in it.
            if (!m_CurrentGiftList.Exists(gift => gift.ConfigId == m_CurrentSelectedItemConfigId))
            {
                m_CurrentSelectedItemConfigId = 0;
            }

            // On another tab only the data changes, and the grid is left alone.
            if (m_Tab == c_GoodOpinion)
            {
                ShowGifts();
            }
        });

    private void UpdateGiftList()
    {
        // Changing the kind of gift drops the choice, so that a hidden item can't be given.
        m_CurrentSelectedItemConfigId = 0;
        if (m_Tab == c_GoodOpinion)
        {
            ShowGifts();
        }
    }

    private void ShowGifts()
    {
        m_GiveAdapter.DestroyChildren();
        bool isGifts = m_ToggleSelectGift.IsOn;
        // The tab for food lists nothing and only shows a text in place of the grid.
        foreach (var (id, count) in isGifts ? m_CurrentGiftList : [])
        {
            bool isSelected = id == m_CurrentSelectedItemConfigId;
            var cell = m_GiveAdapter.Add(new UINode("Gift"));
            if (isSelected)
            {
                cell.Add(Ui.Glow(150, Theme.Buy).AtAnchor(0.5f, 0.5f));
            }

            var slot = cell.Add(
                new Slot(Sprites.Get(UIExtension.GetUIEntityAssetName(id)), (int)Tables.DTItemDef[id].Quality, $"{count}").Stretched(
                    5,
                    5,
                    5,
                    5
                )
            );
            // Once an item is chosen, the others fade.
            slot.Alpha = m_CurrentSelectedItemConfigId == 0 || isSelected ? 1 : 0.65f;
            slot.Clicked += () => Select(id);
            if (Elves.CurrentInfo.Like.Contains(id))
            {
                cell.Add(Ui.Picture("Particle/heart", 42).AtAnchor(0, 1, -4, 4));
            }
        }

        // Empty only if there is something to choose. OnGiveGift relies on that and shows this
        // text as the reason why nothing can be given.
        m_TxtNoFood.Value =
            !isGifts ? Texts.Get("UI/ElfDetail/Favor/GuestsOnly")
            : m_CurrentGiftList.Count == 0 ? Texts.Get("UI/ElfDetail/Favor/NothingToGive")
            : "";
        m_BtnGive.Icon =
            m_CurrentSelectedItemConfigId == 0 ? null : Sprites.Get(UIExtension.GetUIEntityAssetName(m_CurrentSelectedItemConfigId));
        m_BtnGive.Label =
            m_CurrentSelectedItemConfigId == 0 ? Texts.Get("UI/ElfDetail/Favor/ChoosePresent") : Texts.Get("UI/ElfDetail/Favor/GiveIt");
        // The grey button can still be tapped, and OnGiveGift then says what is missing.
        m_BtnGive.Color = m_CurrentSelectedItemConfigId == 0 ? Theme.Off : Theme.Go;
    }

    private void Select(int configId)
    {
        // The choice is frozen while a gift is under way, so the page keeps showing the item that
        // was sent.
        if (m_CanClickGiveGiftBtn)
        {
            m_CurrentSelectedItemConfigId = configId;
            ShowGifts();
        }
    }

    private void OnGiveGift()
    {
        int id = m_CurrentSelectedItemConfigId;
        if (!m_CanClickGiveGiftBtn)
        {
            return;
        }

        if (id == 0)
        {
            TipsForm.ShowMessage(m_TxtNoFood.Value == "" ? Texts.Get("UI/ElfDetail/Favor/ChoosePresent") : m_TxtNoFood.Value);
            return;
        }

        if (IsFull)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/Favor/FavorFull"));
            return;
        }

        if (CanGiveCount <= 0)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/Favor/AddtimeOut"));
            return;
        }

        // Locks before the request, so a second tap can't send another gift. A success unlocks in
        // UpdateGiveComplete, and the last callback unlocks otherwise.
        m_CanClickGiveGiftBtn = false;
        Elves.ELF_SPECIES_GIVE_GIFT(
            Elves.CurrentInfo.KeyChain,
            id,
            isLiked =>
            {
                // An open lock means that ResetGifts has run since, so the answer no longer
                // belongs to what is shown.
                if (Available && !m_CanClickGiveGiftBtn)
                {
                    UpdateGiveComplete(id, isLiked);
                }
            },
            () => m_CanClickGiveGiftBtn = true
        );
    }

    private void UpdateGiveComplete(int id, bool isLiked)
    {
        m_CanClickGiveGiftBtn = true;
        int i = m_CurrentGiftList.FindIndex(gift => gift.ConfigId == id);
        // Of 3 pieces 2 are left, and the item keeps its place and stays chosen for the next gift.
        // The last piece removes the item and the choice. An item that is no longer in the list
        // changes nothing.
        int left = i < 0 ? 0 : m_CurrentGiftList[i].Count - 1;
        if (left > 0)
        {
            m_CurrentGiftList[i] = (id, left);
        }
        else if (i >= 0)
        {
            m_CurrentGiftList.RemoveAt(i);
            m_CurrentSelectedItemConfigId = 0;
        }

        // The list is corrected before this, so it is right when the player comes back to the tab.
        if (m_Tab != c_GoodOpinion)
        {
            return;
        }

        // The redrawing comes before the effects, because UpdateFavor destroys the children of the
        // bar, and an effect started on them earlier would go too.
        UpdateElfLikes();
        UpdateFavor();
        ShowGifts();
        Effects.PlayInForm(isLiked ? "FavorUp/BestGiftEff" : "FavorUp/GiftEff", m_GoodOpinionIcon);
        Effects.PlayInForm("FavorUp/FavorUpEff", m_GoodOpinionLoad.Children[^1] as UINode ?? m_GoodOpinionLoad);
        // The elf plays one animation once and then goes back to its idle loop.
        m_GoodOpinionIcon.Figure.SetAnimation(ElfBody.Cute, loops: false);
        m_GoodOpinionIcon.Figure.AddAnimation(ElfBody.Idle, loops: true);
    }

    private static void OnNumAdd()
    {
        if (IsFull)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ElfDetail/Favor/FavorFull"));
            return;
        }

        var constants = Tables.DTGlobalConstant.Data;
        // With a limit of 2, a count of 0 or 1 may still buy, and 2 is refused.
        if (Elves.CurrentInfo.AddGiveGiftCount >= constants.ExtraGiftTimes)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1203001"));
            return;
        }

        // Kept from before the dialog, so that the confirmation buys for this elf even if another
        // is current by then.
        int chain = Elves.CurrentInfo.KeyChain;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                ContentMode = DialogContent.Price,
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/ElfDetail/Favor/AddtimeNote"),
                Amount = constants.ExtraGiftTimesPrize.ToString(CultureInfo.InvariantCulture),
                ItemEntityID = (int)CurrencyType.Diamond,
                OnClickConfirm = _ =>
                {
                    // The diamonds are checked only on confirming, and the check itself tells the
                    // player if they don't suffice.
                    if (
                        GameResourceMgr.SatisfyResourceNum(
                            (int)CurrencyType.Diamond,
                            constants.ExtraGiftTimesPrize,
                            isShowTip: true,
                            isShowItemAccess: true
                        )
                    )
                    {
                        Elves.ELF_SPECIES_ADD_GIVE_GIFT_COUNT(chain);
                    }
                },
            }
        );
    }
}
