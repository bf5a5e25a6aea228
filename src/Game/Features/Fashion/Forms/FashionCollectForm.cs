namespace Vantry.Game;

/// <summary>Lists the levels of the catalogue with their rewards.</summary>
public sealed class FashionCollectForm : UGuiForm
{
    private const float c_GiftWidth = 84;
    private const float c_RightEdge = 668;

    private readonly UIEntityAnchoring m_Self = new();
    private ListView m_Levels = null!;
    private Text m_Count = null!;

    private static FashionCatalogManager Book => FashionCatalogManager.Instance;
    private static List<DRClothbookLevel> ListLevel => GameEntry.ConfigTable.Tables.DTClothbookLevel.DataList;
    private static int Score => UserDataManager.Instance.GetDressHandbookPoint();

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { HorizonHeight = 200 }, 990) { Close = Close };
        page.Scene.Add(m_Self.Sized(230, 230).StandingAt(375, 340));
        page.Overlay.Add(
            new Surface("Pill", PageSurfaces.Pill)
                .FromTopLeft(510, 262, 220, 70)
                .With(
                    Ui.Picture(CurrencyType.ClothbookPoint.Picture, 60).FromTopLeft(14, 5, 60),
                    Ui.Text("", Role.Heading, 0.5f).As(out m_Count).FromTopLeft(70, 10, 136, 50)
                )
        );
        m_Levels = page.Sheet.Add(
            new ListView(static () => new UINode("Level"), Bind)
            {
                CellSize = new Vector2(0, 158),
                Gap = 10,
                ShowsBar = false,
            }.Stretched(34, 24, 34, 40)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<FashionScoreUpdateEventArgs>(_ => Refresh());
        Follow<HandDressUnLockRewardEventArgs>(Refresh);
        WhileOpen.OnEnd(m_Self.Clear);
        m_Self.Show(
            GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PlayerRoleId,
            static role =>
                RoleMgr.Instance.UpdateUIPlayerRole(role, [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values], isHaveBase: true)
        );
        m_Levels.SetCount(ListLevel.Count);
        m_Levels.ScrollToRow(Math.Max(0, Book.userDressHandbookLevel - 1), 0, 0);
        Refresh();
    }

    private void Refresh()
    {
        m_Count.Value = $"{Score}";
        m_Levels.Rebind();
    }

    // Rewards are taken in order, so a level that was reached stays locked until those before it were claimed.
    private void Bind(UINode cell, int index)
    {
        var row = ListLevel[index];
        int taken = Book.userDressHandbookLevel;
        var progress =
            row.Level <= taken ? RewardState.Claimed
            : Score < row.Point ? RewardState.Open
            : row.Level == taken + 1 ? RewardState.Claimable
            : RewardState.Locked;
        bool isReady = progress == RewardState.Claimable;
        cell.DestroyChildren();
        var card = cell.Add(Ui.Card(isReady).Stretched());
        CommonRewardInfo[] gains =
        [
            .. GameEntry
                .ConfigTable.Tables.DTRewardGroup.GetOrDefault(row.RewardItem)
                ?.RewardList.SelectMany(static group => group)
                .Select(static gain => new CommonRewardInfo(gain.ID, gain.Num))
                .Take(3)
                ?? [],
        ];
        // The gifts end at the edge of the card, or in front of the button.
        float x = (isReady ? c_RightEdge - 158 : c_RightEdge) - gains.Length * c_GiftWidth;
        card.With(
            Ui.Picture(row.LevelIcon, 104).FromTopLeft(10, 24, 104),
            Ui.Text(Texts.Get(row.LevelName), Role.Body).FromTopLeft(124, 24, x - 140, 40),
            new Bar(Theme.Buy)
            {
                FillAmount = Math.Min(1, (float)Score / row.Point),
                Caption = $"{Math.Min(Score, row.Point)}/{row.Point}",
            }.FromTopLeft(124, 84, MathF.Min(240, x - 140), 36)
        );
        foreach (var gain in gains)
        {
            card.Add(new GiftTap(gain, c_GiftWidth - 6, progress, OnBtnReward).FromTopLeft(x, 38));
            x += c_GiftWidth;
        }

        if (isReady)
        {
            var button = card.Add(
                Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnBtnReward).Named("BtnReward").FromTopLeft(x + 8, 44, 150, 66)
            );
            button.Add(new RedDot().AtAnchor(1, 1, 6, 6));
        }
    }

    private void OnBtnReward() =>
        Book.C_GET_HANDBOOK_LEVEL_REWARD(() =>
        {
            if (Available)
            {
                Refresh();
            }
        });
}
