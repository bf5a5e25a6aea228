namespace Vantry.Game;

/// <summary>The page of a suit with its story, or of an elf with all its dresses, and the reward for collecting them.</summary>
public sealed class FashionStoryForm : UGuiForm
{
    // The background of an elf without a dress.
    private const string c_Meadow = "hz_ztbg_1";

    private readonly UIEntityAnchoring CenterEntity = new();
    private ScenePage m_Page = null!;
    private UINode m_Stand = null!;
    private UINode m_Facts = null!;
    private LinearBox m_Story = null!;
    private Carousel ElfScroll = null!;
    private ElfStoryPageItem[] m_PageItemList = [];
    private TextButton m_BtnReward = null!;
    private StoryPar par = new(0);
    private int SelectConfigId;

    private static FashionCatalogManager Book => FashionCatalogManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private CommonRewardInfo Reward => new((int)CurrencyType.Diamond, DressRules.WorthOf(Tables, SelectConfigId).Diamonds);
    private bool IsSuit => Tables.GetConfigIdType(SelectConfigId) == ConfigIdType.ClothSuitId;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Wardrobe with { HorizonHeight = 250 }, 600) { MinHeight = 300, Close = Close };
        m_Page.Scene.With(new Rays(SKColors.White).FromTopLeft(115, 170, 520), new UINode("Stand").As(out m_Stand).Stretched());
        m_Page.Overlay.Add(new UINode("Facts").As(out m_Facts).Stretched());
        m_Page.SetContent(
            Ui.Column(
                new Carousel { CellSize = new Vector2(184, 206), EdgeScale = 0.8f }
                    .Named(nameof(ElfScroll))
                    .As(out ElfScroll)
                    .Sized(0, 226),
                Ui.Column().Named("Story").As(out m_Story)
            )
        );
        ElfScroll.Chosen += chosen =>
        {
            for (int i = 0; i < m_PageItemList.Length; i++)
            {
                m_PageItemList[i].SetSelectPool(i == chosen);
            }
        };
        m_BtnReward = m_Page.SetButtons(Ui.Button(" ", Theme.Buy, OnBtnReward).Named("BtnReward"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        par = (StoryPar)userData!;
        SelectConfigId = par.ConfigId;
        Book.GetInt_ClothItem();
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => Show());
        WhileOpen.Subscribe<FashionSelelctedElfRedTipEventArgs>(e =>
        {
            if (e.ConfigId != SelectConfigId)
            {
                SelectConfigId = e.ConfigId;
                Show();
            }
        });
        Follow<GainsAppliedEventArgs>(Show, static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count > 0);
        ElfScroll.ActiveSelf = !IsSuit;
        if (!IsSuit)
        {
            FillElfScroll();
        }

        Show();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Clear();
        ElfScroll.SetCells([]);
        base.OnClose(isShutdown, userData);
    }

    private void Clear()
    {
        CenterEntity.Clear();
        CenterEntity.SetParent(null);
        m_Stand.DestroyChildren();
        m_Facts.DestroyChildren();
        m_Story.DestroyChildren();
    }

    // The elf without a dress is followed by each of its dresses. The list starts at the one that was requested.
    private void FillElfScroll()
    {
        var elf = ElfDressManager.GetMaxLevelElfConfig(ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(par.ElfChainId))!;
        m_PageItemList =
        [
            .. Tables
                .DTElfCloth.DataList.Where(row => row.ElfChainID == par.ElfChainId)
                .Select(static row => (ID: row.ElfClothID, Name: row.ElfClothName, row.Quality, View: row.ClothPic))
                .Prepend((ID: elf.ID, Name: elf.KeyName, elf.Quality, View: c_Meadow))
                .OrderByDescending(look => look.ID == par.ConfigId)
                .Select(static look => new ElfStoryPageItem(look.ID, look.Name, look.Quality, look.View) { IsDrag = false }),
        ];
        ElfScroll.SetCells(m_PageItemList);
    }

    private void Show()
    {
        Clear();
        var quality = Tables.GetItemQuality(SelectConfigId);
        m_Page.Sign.SetTitle(Tables.GetItemName(SelectConfigId));
        m_Stand.Add(Ui.Hero(CenterEntity.Sized(430, 450), (int)quality, 320).StandingAt(375, 674));
        CenterEntity.Show(SelectConfigId);
        m_Facts.Add(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)quality), 92).CenteredAt(80, 176));
        if (IsSuit)
        {
            ShowSuit();
        }
        else
        {
            ShowElf();
        }

        m_BtnReward.ActiveSelf = m_Page.ShowsButtons = Tables.GetConfigIdType(SelectConfigId) != ConfigIdType.ElfId;
        if (m_BtnReward.ActiveSelf)
        {
            ShowReward();
        }
    }

    private void ShowSuit()
    {
        var suit = Tables.DTClothSuit[SelectConfigId];
        m_Story.Add(Ui.Scroll(Ui.Paragraph(Texts.Get(suit.SuitStory), Role.Note)).Named("RoleScrollText")).SizesToContent = true;
        var pieces = Ui.Row();
        foreach (int piece in Book.Int_ClothItemDic.GetValueOrDefault(SelectConfigId, []).Take(DressRules.TypeCount))
        {
            var slot = new Slot(Sprites.Get("ClothItem/" + Tables.DTClothItem[piece].Icon), (int)Tables.DTClothItem[piece].Quality).Sized(
                102,
                100
            );
            slot.Clicked += () =>
                GameEntry.UI.OpenUIForm(
                    UIFormId.ItemAccessForm,
                    new ItemAccessFormParam(
                        piece,
                        ItemAccessManager.Instance.GetMode(piece, 0, needChackChest: false),
                        RewardPoint: Tables.DTClothItem[piece].ClothbookPoint
                    )
                );
            if (!FashionCatalogManager.IsOwned(piece))
            {
                slot.Add(Ui.Padlock(36).AtAnchor(1, 0, 4, -4));
            }

            pieces.Add(slot);
        }

        pieces.Gap = 10;
        pieces.MainAlign = Align.Center;
        m_Story.Add(pieces);
    }

    private void ShowElf()
    {
        var dress = Tables.DTElfCloth.GetOrDefault(SelectConfigId);
        var words = Ui.Column(
            Ui.Paragraph(dress == null ? Tables.DTElfConfig[SelectConfigId].Desc : Texts.Get(dress.ElfClothDesc), Role.Body, 0.5f)
        );
        if (dress != null)
        {
            words.Add(Ui.Paragraph(Texts.Get("UI/Cloths/PicksFaster", (int)((1 - 1 / dress.HarvestAttr) * 100)), Role.Soft, 0.5f));
        }

        m_Story.Add(words);
    }

    private void ShowReward()
    {
        bool isPaid = Book.m_HandbookDressRewardConfigIds.Contains(SelectConfigId);
        bool isDue = Book.HasUnclaimedReward(SelectConfigId);
        m_Facts.Add(
            Ui.Pill(
                    CurrencyType.ClothbookPoint.Picture,
                    $"{(IsSuit ? DressRules.WorthOf(Tables, SelectConfigId).Points : FashionCatalogManager.GetSumScore(SelectConfigId))}"
                )
                .FromTopLeft(28, 234)
        );
        if (isPaid || isDue)
        {
            m_Facts.Add(
                new GiftTap(Reward, 108, isPaid ? RewardState.Claimed : RewardState.Claimable, OnBtnReward).FromTopLeft(610, 150, 108)
            );
        }

        m_BtnReward.Label = Texts.Get(
            isPaid ? "Common/Btn/Received"
            : isDue ? "Common/Btn/TakeIt"
            : "UI/ClothBook/Reward"
        );
        m_BtnReward.Color = isDue ? Theme.Buy : Theme.Calm;
        m_BtnReward.IsEnabled = !isPaid;
    }

    private void OnBtnReward()
    {
        if (Book.HasUnclaimedReward(SelectConfigId))
        {
            Book.C_GET_HANDBOOK_UNLOCK_REWARD("1", [SelectConfigId]);
        }
        else
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonRewardPreviewShowForm,
                new CommonRewardPreviewShowFormParam([Reward], Texts.Get("UI/ClothBook/Reward"))
            );
        }
    }
}
