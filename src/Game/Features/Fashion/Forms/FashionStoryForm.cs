namespace Vantry.Game;

/// <summary>The page of one suit with its story, or of an elf with all that it can wear; and what the find pays.</summary>
public sealed class FashionStoryForm : UGuiForm
{
    private readonly UIEntityAnchoring CenterEntity = new();
    private UINode m_Page = null!;
    private StoryPar par = new(0);
    private int SelectConfigId;

    private static FashionCatalogManager Book => FashionCatalogManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private bool IsSuit => Tables.GetConfigIdType(SelectConfigId) == ConfigIdType.ClothSuitId;
    private bool IsElf => Tables.GetConfigIdType(SelectConfigId) == ConfigIdType.ElfId;

    protected override UINode Build() => new UINode("Page").As(out m_Page).Over();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        par = (StoryPar)userData!;
        SelectConfigId = par.ConfigId;
        Book.GetInt_ClothItem();
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => Show());
        Show();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CenterEntity.Clear();
        CenterEntity.SetParent(null);
        m_Page.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void Show()
    {
        CenterEntity.Clear();
        CenterEntity.SetParent(null);
        m_Page.DestroyChildren();
        var quality = Tables.GetItemQuality(SelectConfigId);
        var place = m_Page.Add(new Place(Tables.GetItemName(SelectConfigId), Scenery.Wardrobe with { Depth = 250 }, 600) { Close = Close });
        place.Stage.With(new Rays(SKColors.White).Put(115, 170, 520), Ui.Hero(CenterEntity.Sized(430, 450), (int)quality, 320).Stand(375, 674));
        CenterEntity.Show(SelectConfigId);
        place.Float.Add(Ui.Picture(UIExtension.GetQualitypjSpritePath((int)quality), 92).Mid(80, 176));
        if (!IsElf)
        {
            place.Float.Add(Ui.Pill("Item/Currency/33", $"{(IsSuit ? DressRules.WorthOf(Tables, SelectConfigId).Points : FashionCatalogManager.GetSumScore(SelectConfigId))}")
                .Put(28, 234));
        }
        if (IsSuit)
        {
            ShowSuit(place);
        }
        else
        {
            ShowElf(place);
        }
        if (!IsElf)
        {
            ShowReward(place);
        }
    }

    private void ShowSuit(Place place)
    {
        var suit = Tables.DTClothSuit[SelectConfigId];
        place.Sheet.Add(Ui.Scroll(Ui.Paragraph(Texts.Get(suit.SuitStory), Role.Note)).Named("RoleScrollText").Put(44, 44, 662, 250));
        var pieces = Ui.Row();
        foreach (int piece in Book.Int_ClothItemDic.GetValueOrDefault(SelectConfigId, []).Take(DressRules.Types))
        {
            var slot = new Slot(Sprites.Get("ClothItem/" + Tables.DTClothItem[piece].Icon), (int)Tables.DTClothItem[piece].Quality).Sized(102, 100);
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(piece);
            if (!FashionCatalogManager.IsOwned(piece))
            {
                slot.Add(Ui.Padlock(36).At(1, 0, 4, -4));
            }
            pieces.Add(slot);
        }
        pieces.Gap = 10;
        place.Sheet.Add(pieces.Put(44, 316, 670, 104));
    }

    // The elf as it is, then each of its dresses; the one that was asked for comes first.
    private void ShowElf(Place place)
    {
        var elf = ElfDressManager.GetMaxLevelElfConfig(ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(par.ElfChainId))!;
        int[] looks = [.. Tables.DTElfCloth.DataList.Where(row => row.ElfChainID == par.ElfChainId).Select(static row => row.ElfClothID).Prepend(elf.ID)
            .OrderByDescending(id => id == par.ConfigId)];
        var choices = looks.Select(id => new Choice(new FigureView(ElfBody.Create(IsDress(id) ? Tables.DTElfCloth[id].Prefab : elf.Prefab), 120, 120), Tables.GetItemName(id),
            210, 190)).ToArray<Toggle>();
        place.Sheet.Add(Ui.Choices(Array.IndexOf(looks, SelectConfigId), index => WhileOpen.Delay(0, () =>
        {
            SelectConfigId = looks[index];
            Show();
        }), choices).Put(30, 40, 690, 200));
        var dress = Tables.DTElfCloth.GetOrDefault(SelectConfigId);
        var words = Ui.Column(Ui.Paragraph(dress == null ? elf.Desc : Texts.Get(dress.ElfClothDesc), Role.Body, 0.5f));
        if (dress != null)
        {
            words.Add(Ui.Paragraph(Texts.Say("*Quibbit采集速度提升{0}%", (int)((1 - 1 / dress.HarvestAttr) * 100)), Role.Soft, 0.5f));
        }
        place.Sheet.Add(words.Put(60, 256, 630, 170));

        static bool IsDress(int id) => Tables.GetConfigIdType(id) == ConfigIdType.ElfClothId;
    }

    private void ShowReward(Place place)
    {
        int diamonds = DressRules.WorthOf(Tables, SelectConfigId).Diamonds;
        bool isPaid = Book.m_HandbookDressRewardConfigIds.Contains(SelectConfigId), isDue = Book.IsDue(SelectConfigId);
        place.Float.Add(Ui.Gift("Item/Currency/3", $"{diamonds}", 3, 108, isPaid ? Progress.Claimed : isDue ? Progress.Ready : Progress.Locked).Put(610, 150, 108));
        var button = place.Act(Ui.Button(Texts.Get(isPaid ? "UI/ClothBook/Paid" : isDue ? "UI/ClothBook/Take" : "UI/ClothBook/HowTo"), isDue ? Theme.Buy : Theme.Calm, OnBtnReward)
            .Named("BtnReward"));
        button.IsEnabled = !isPaid;
    }

    private void OnBtnReward()
    {
        if (Book.IsDue(SelectConfigId))
        {
            Book.C_GET_HANDBOOK_UNLOCK_REWARD("1", [SelectConfigId]);
        }
        else
        {
            GameEntry.UI.OpenItemAccessForm(SelectConfigId);
        }
    }
}
