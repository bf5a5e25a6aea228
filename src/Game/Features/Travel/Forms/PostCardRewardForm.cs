namespace Vantry.Game;

/// <summary>A set of postcards, and the parcel that the player may open when the set is complete.</summary>
public sealed class PostCardRewardForm : UGuiForm
{
    private const int c_Columns = 2;
    private const float c_PreviewTime = 3;
    private const string c_Reader = Species.Petalpip;

    private ScenePage m_Page = null!;
    private UINode m_Cards = null!;
    private UINode m_Parcel = null!;
    private UINode m_ProgressRewardPage = null!;
    private UINode m_RedDotParent = null!;
    private LinearBox m_ProgressRewardParent = null!;
    private Bar Img_Up = null!;
    private PostCardBookItemGrideModel m_PostcardGroupData = null!;
    private Owned? m_Hiding;

    private static TravelMgr Travel => TravelMgr.Instance;

    private bool IsWhole => m_PostcardGroupData.model.TrueForAll(static card => card.IsUnlock);
    private bool IsOpened => Travel.CardGroupRewardIds.Contains(m_PostcardGroupData.PostCardGroupID);

    protected override UINode Build()
    {
        m_Page = new ScenePage("...", TravelLooks.Library, 930) { Close = Close };
        m_Page.Scene.Add(new ElfView(c_Reader, ElfBody.Cute, 290).StandingAt(375, 424));
        m_Cards = m_Page.Sheet.Add(Ui.Box().Named("Cards").Stretched());
        m_Page.Sheet.Add(new Bar(Theme.Buy).As(out Img_Up).FromTopLeft(50, 808, 490, 42));
        var parcel = new Button("BtnOpenReward").OnClicked(OnBtnOpenReward);
        m_Page.Sheet.Add(parcel.FromTopLeft(570, 758, 130, 130));
        m_Parcel = parcel.Add(Ui.Box().Stretched());
        m_RedDotParent = parcel.Add(Ui.Box(26, 26).AtAnchor(1, 1, -4, -4));
        m_ProgressRewardPage = m_Page.Sheet.Add(Ui.Panel(false).Named("ProgressRewardPage").FromTopLeft(200, 598, 510, 150)).Hidden();
        m_ProgressRewardPage.Add(Ui.Row().As(out m_ProgressRewardParent).Stretched(24, 24, 24, 24));
        m_ProgressRewardParent.MainAlign = Align.Center;
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_PostcardGroupData = (PostCardBookItemGrideModel)userData!;
        var cards = m_PostcardGroupData.model;
        var tables = GameEntry.ConfigTable.Tables;
        var row = tables.DTPostcardGroup.GetOrDefault(m_PostcardGroupData.PostCardGroupID);
        var kind = TravelMgr.KindOf(cards[0].Postcard.TravelArea);
        m_Page.Sign.SetTitle(Texts.Get(row?.Name));
        for (int i = 0; i < cards.Count; i++)
        {
            m_Cards.Add(CardOf(cards[i], kind).Named($"{i}")).FromTopLeft(36 + i % c_Columns * 346, 40 + i / c_Columns * 352, 332, 340);
        }

        int owned = cards.Count(static card => card.IsUnlock);
        Img_Up.FillAmount = (float)owned / cards.Count;
        Img_Up.Caption = $"{owned}/{cards.Count}";
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_RedDotParent, $"{kind}.{m_PostcardGroupData.PostCardGroupID}.Reward")
            {
                StartNode = TravelMgr.PostcardRedDot,
            }
        );
        foreach (
            var reward in RewardInfoManager.GetRewardInfoByRewardGroupIdList(row is { ProgressReward: > 0 } ? [row.ProgressReward] : [])
        )
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = reward.configId,
                    EntityNum = reward.Count,
                    Parent = m_ProgressRewardParent,
                    ItemTransfDeltaSize = new Vector2(86, 85),
                    IsShowQualityBg = true,
                    IsClickable = true,
                }
            );
        }

        RefreshRewardStatus();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            foreach (var card in m_PostcardGroupData.model.Where(static card => card.IsUnlock))
            {
                Travel.HideNewUnlockPostcardRedDot(card.Postcard.CardID);
            }
        }

        m_ProgressRewardPage.ActiveSelf = false;
        base.OnClose(isShutdown, userData);
        m_Cards.DestroyChildren();
    }

    private Button CardOf(PostcardBookItemData card, TravelEnum kind)
    {
        var row = card.Postcard;
        var button = new Button("Card").OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.PostCardPreViewForm, card));
        button.Add(Ui.Card().Stretched());
        var picture = button.Add(
            new Image(Sprites.Get("Travel/PostCard/" + row.PostCardGroupIcon)) { Name = "Img_Icon" }
                .Sized(300, 200)
                .AtAnchor(0.5f, 1, 0, -18)
        );
        button.Add(Ui.Paragraph(Texts.Get(row.PostCardName), Role.Note, 0.5f).Named("Text_Name").AtAnchor(0.5f, 0, 0, 56).Sized(300, 60));
        button.Add(Ui.Stars(row.Star, row.Star, 36).Named("StarList").AtAnchor(0.5f, 0, 0, 14));
        if (card.IsUnlock)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(button.Add(Ui.Box(26, 26).AtAnchor(1, 1, -4, -4)), $"{kind}.{row.PostCardGroup}.{row.CardID}")
                {
                    StartNode = TravelMgr.PostcardRedDot,
                }
            );
        }
        else
        {
            picture.IsGray = true;
            picture.Alpha = 0.5f;
            picture.Add(Ui.Padlock(70).Named("Img_Lock").AtAnchor(0.5f, 0.5f));
        }

        return button;
    }

    private void OnBtnOpenReward()
    {
        if (IsWhole && !IsOpened)
        {
            Travel.USER_TRAVEL_GET_CARD_PROGRESS_REWARD(m_PostcardGroupData.PostCardGroupID, _ => RefreshRewardStatus());
            return;
        }

        m_ProgressRewardPage.ActiveSelf = true;
        m_Hiding?.End();
        m_Hiding = WhileOpen.Delay(c_PreviewTime, () => m_ProgressRewardPage.ActiveSelf = false);
    }

    private void RefreshRewardStatus()
    {
        m_Parcel.DestroyChildren();
        m_Parcel.Add(
            Ui.Chest(
                    IsOpened ? RewardState.Claimed
                        : IsWhole ? RewardState.Claimable
                        : RewardState.Open,
                    Theme.Stop,
                    120
                )
                .AtAnchor(0.5f, 0.5f)
        );
    }
}

/// <summary>Shows a postcard in full size.</summary>
public sealed class PostCardPreViewForm : UGuiForm
{
    private readonly Image Img_Icon = new() { Name = "Img_Icon" };
    private Text Text_Name = null!;
    private Text Text_Des = null!;
    private UINode m_Stars = null!;

    protected override UINode Build()
    {
        var panel = Ui.Panel(false).Sized(700, 800).AtAnchor(0.5f, 0.5f);
        return AnimatePanel(
            panel.With(
                Img_Icon.FromTopLeft(50, 46, 600, 400),
                Ui.Text("", Role.Heading, 0.5f).As(out Text_Name).FromTopLeft(50, 466, 600, 46),
                Ui.Box().As(out m_Stars).FromTopLeft(50, 520, 600, 46),
                Ui.Paragraph("", Role.Body, 0.5f).As(out Text_Des).FromTopLeft(60, 576, 580, 190),
                new CloseButton().OnClicked(Close).AtAnchor(1, 1, 16, 16)
            )
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var card = (PostcardBookItemData)userData!;
        var row = card.Postcard;
        Text_Name.Value = Texts.Get(row.PostCardName);
        Text_Des.Value = Texts.Get(row.PostCardDesc);
        Img_Icon.Sprite = Sprites.Get("Travel/PostCard/" + row.PostCardGroupIcon);
        Img_Icon.IsGray = !card.IsUnlock;
        m_Stars.DestroyChildren();
        m_Stars.Add(Ui.Stars(row.Star, row.Star, 42).AtAnchor(0.5f, 0.5f));
        TravelMgr.Instance.HideNewUnlockPostcardRedDot(row.CardID);
    }
}
