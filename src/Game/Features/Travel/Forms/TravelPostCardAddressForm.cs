namespace Vantry.Game;

/// <summary>What can be found in an area, and what the player has found: postcards, recipes, ingredients and materials.</summary>
public sealed class TravelPostCardAddressForm : UGuiForm
{
    private const int c_Columns = 4;
    private const float c_Pale = 0.6f;
    private const float c_CellWidth = 160;
    private const float c_CellHeight = 176;
    private const float c_Gap = 12;
    private const float c_HeaderHeight = 56;

    private static readonly string[] s_Kinds = ["UI/Travel/Postcards", "UI/Travel/Recipes", "UI/Travel/Ingredients", "UI/Travel/Materials"];

    private readonly HashSet<int> m_Folded = [];
    private readonly UINode[] list_item = new UINode[TravelRules.ProgressSteps.Count];
    private ScenePage m_Page = null!;
    private Text TxtDescription = null!;
    private Text TansuoProgressTxt = null!;
    private Bar loadingup = null!;
    private ScrollView m_List = null!;
    private Scope m_WhileListed = new();
    private DRTravelArea DRTravelArea = null!;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    private List<int>[] Groups =>
        [
            DRTravelArea.ExplorationRateGroup1ConfigIds,
            DRTravelArea.ExplorationRateGroup2ConfigIds,
            DRTravelArea.ExplorationRateGroup3ConfigIds,
            DRTravelArea.ExplorationRateGroup4ConfigIds,
        ];

    protected override UINode Build()
    {
        m_Page = new ScenePage("...", TravelLooks.Library, 1180) { Close = Close };
        m_Page.Sheet.With(
            Ui.Paragraph("", Role.Soft, 0.5f).As(out TxtDescription).FromTopLeft(40, 34, 670, 62),
            new Bar(Theme.Buy).As(out loadingup).FromTopLeft(40, 168, 610, 40),
            Ui.Text("0%", Role.Heading).As(out TansuoProgressTxt).FromTopLeft(40, 116, 140, 44)
        );
        for (int i = 0; i < list_item.Length; i++)
        {
            // Each reward stands at its share of the bar.
            list_item[i] = m_Page.Sheet.Add(Ui.Box(92, 96).FromTopLeft(40 + 610 * TravelRules.ProgressSteps[i] - 46, 126));
            m_Page.Sheet.Add(
                Ui.Text($"{TravelRules.ProgressSteps[i] * 100:0}%", Role.Tiny, 0.5f)
                    .FromTopLeft(40 + 610 * TravelRules.ProgressSteps[i] - 46, 216, 92, 26)
            );
        }

        m_Page.Sheet.Add(Ui.Scroll().As(out m_List).FromTopLeft(30, 244, 690, 910));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        DRTravelArea = (DRTravelArea)userData!;
        m_Folded.Clear();
        m_Page.Sign.SetTitle(DRTravelArea.Name);
        TxtDescription.Value = DRTravelArea.Desc;
        WhileOpen.Subscribe<TravelItemUnlockRewardEventArgs>(_ => ShowFinds());
        Follow<PostCardUpdateEventArgs>(Show);
        Show();
        m_List.Offset = 0;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_WhileListed.End();
        m_List.Content.DestroyChildren();
    }

    private static string NameOf(int id) =>
        Tables.DTPostcard.GetOrDefault(id) is { } card ? Texts.Get(card.PostCardName) : Tables.GetItemName(id);

    private void Show()
    {
        RefreshAreaProgress();
        ShowFinds();
    }

    private void RefreshAreaProgress()
    {
        float progress = Travel.GetAreaProgress(DRTravelArea.ID);
        loadingup.FillAmount = progress;
        TansuoProgressTxt.Value = $"{progress * 100:0}%";
        ItemNumGroup?[] rewards = [DRTravelArea.ProgressReward1, DRTravelArea.ProgressReward2, DRTravelArea.ProgressReward3];
        var taken = Travel.TravelArea.GetValueOrDefault(DRTravelArea.ID)?.ProcessReward;
        for (int i = 0; i < list_item.Length; i++)
        {
            int index = i + 1;
            bool isReached = progress >= TravelRules.ProgressSteps[i];
            bool isTaken = taken?.Contains(index) == true;
            list_item[i].DestroyChildren();
            var reward = Tables.DTRewardGroup.GetOrDefault(rewards[i]?.ID ?? 0)?.RewardList.FirstOrDefault()?.FirstOrDefault();
            if (reward == null)
            {
                continue;
            }

            var gift = Ui.RewardSlot(
                UIExtension.GetUIEntityAssetName(reward.ID),
                $"{reward.Num}",
                (int)Tables.GetItemQuality(reward.ID),
                84,
                !isReached ? RewardState.Open
                    : isTaken ? RewardState.Claimed
                    : RewardState.Claimable
            );
            list_item[i].Add(gift.AtAnchor(0.5f, 0.5f)).GetInChildren<Slot>()!.IsPressTarget = false;
            list_item[i].Add(new Button($"BtnReward{index}").OnClicked(() => OnBtnReceiveProgressReward(index, reward.ID)).Stretched());
        }
    }

    private void OnBtnReceiveProgressReward(int index, int gift)
    {
        if (
            Travel.GetAreaProgress(DRTravelArea.ID) >= TravelRules.ProgressSteps[index - 1]
            && Travel.TravelArea.GetValueOrDefault(DRTravelArea.ID)?.ProcessReward.Contains(index) == false
        )
        {
            Travel.C_USER_TRAVEL_PROGRESS_REWARD(DRTravelArea.ID, index, _ => RefreshAreaProgress());
        }
        else if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenItemAccessForm(gift);
        }
    }

    private void ShowFinds()
    {
        float offset = m_List.Offset;
        m_WhileListed.End();
        m_WhileListed = new Scope();
        m_List.Content.DestroyChildren();
        for (int kind = 0; kind < s_Kinds.Length; kind++)
        {
            var ids = Groups[kind];
            if (ids.Count == 0)
            {
                continue;
            }

            m_List.Content.Add(HeaderOf(kind));
            if (!m_Folded.Contains(kind))
            {
                int rows = (ids.Count + c_Columns - 1) / c_Columns;
                var grid = Ui.Grid(c_CellWidth, c_CellHeight).Sized(0, rows * (c_CellHeight + c_Gap));
                grid.Columns = c_Columns;
                grid.Gap = c_Gap;
                ids.ForEach(id => grid.Add(CellOf(id)));
                m_List.Content.Add(grid);
            }
        }

        m_List.Offset = offset;
    }

    private Button HeaderOf(int kind)
    {
        var header = new Button($"Header{kind + 1}").OnClicked(() =>
        {
            if (!m_Folded.Remove(kind))
            {
                m_Folded.Add(kind);
            }

            ShowFinds();
        });
        header.Sized(0, c_HeaderHeight);
        header.With(
            Ui.Card(true).Stretched(),
            Ui.Text(Texts.Get(s_Kinds[kind]), Role.Heading).Named("TxtName").Stretched(24, 0, 90),
            Ui.FoldArrow(!m_Folded.Contains(kind)).Named("BtnPullDown").AtAnchor(1, 0.5f, -22, 0)
        );
        m_WhileListed.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(header.Add(Ui.Box(26, 26).AtAnchor(1, 1, -2, 0)), $"{DRTravelArea.ID}.CollectReward.{kind + 1}")
            {
                StartNode = TravelMgr.AreaRedDot,
            }
        );
        return header;
    }

    private Button CellOf(int id)
    {
        var found = Travel.TravelArea.GetValueOrDefault(DRTravelArea.ID);
        bool isFound = found?.CollectRewards.Contains(id) == true;
        bool isTaken = found?.ItemUnlockReward.Contains(id) == true;
        var cell = new Button($"Find{id}").OnClicked(() =>
        {
            if (isFound && !isTaken)
            {
                Travel.C_USER_TRAVEL_ITEM_UNLOCK_REWARD(DRTravelArea.ID, id);
            }
        });
        cell.Add(Ui.Card(isFound && !isTaken).Stretched());
        var picture = new Image(Sprites.Find(UIExtension.GetUIEntityAssetName(id)))
        {
            PreserveAspect = true,
            IsGray = !isFound,
            Alpha = isFound ? 1 : c_Pale,
        };
        cell.Add(picture.Named("Entity").Sized(128, 104).AtAnchor(0.5f, 1, 0, -12));
        cell.Add(Ui.Paragraph(NameOf(id), Role.Tiny, 0.5f).Named("TxtName").AtAnchor(0.5f, 0, 0, 6).Sized(148, 50));
        if (isTaken)
        {
            cell.Add(Ui.Tick(34).Named("Gou").AtAnchor(1, 1, -2, -2));
        }
        else if (isFound)
        {
            cell.Add(Ui.Picture(CurrencyType.Diamond.Picture, 44).AtAnchor(1, 1, 4, 4));
        }

        return cell;
    }
}

/// <summary>Shows the condition of an area that is still closed.</summary>
public sealed class TravelUnLockDataForm : UGuiForm
{
    private Window m_Window = null!;
    private Text TxtDescription = null!;
    private LinearBox m_ConditionContainer = null!;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
                " ",
                640,
                470,
                Ui.Column(Ui.Paragraph("", Role.Body, 0.5f).As(out TxtDescription), Ui.Column().As(out m_ConditionContainer)),
                Close
            )
            .FitHeight(240)
            .AtAnchor(0.5f, 0.5f);
        return AnimatePanel(m_Window);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var area = (DRTravelArea)userData!;
        m_Window.Title = area.Name;
        TxtDescription.Value = area.Desc;
        m_ConditionContainer.DestroyChildren();
        area.UnlockCondition.Where(static condition => condition.C > 0)
            .ToList()
            .ForEach(condition => m_ConditionContainer.Add(new CommonConditionItem(condition)));
    }
}
