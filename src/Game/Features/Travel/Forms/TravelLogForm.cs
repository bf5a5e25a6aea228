using GameExpand;

namespace Vantry.Game;

/// <summary>The diary of finished journeys, the newest first.</summary>
public sealed class TravelLogForm : UGuiForm
{
    private const float c_HeaderHeight = 128;
    private const float c_ElfSize = 108;

    private readonly HashSet<int> m_Open = [];
    private ScrollView m_List = null!;
    private UINode m_Empty = null!;
    private Scope m_WhileListed = new();

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Travel/Diary"), Scenery.Study with { HorizonHeight = 250 }, 900)
        {
            MinHeight = 500,
            Close = Close,
        };
        page.Scene.With(
            Ui.Picture("Travel/boots", 110).StandingAt(560, 424),
            new ElfView(Species.OldStarlace, ElfBody.Idle, 290).StandingAt(375, 428)
        );
        page.SetContent(
            Ui.Column(
                Ui.Scroll().As(out m_List).Flexible(),
                Ui.EmptyState(
                        OpenBook.Create(Theme.Title),
                        Texts.Get("UI/Travel/NoDiary"),
                        Ui.Button(Texts.Get("UI/Travel/SetOut"), Theme.Go, Close)
                    )
                    .As(out m_Empty)
            )
        );
        m_Empty.ActiveSelf = false;
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Open.Clear();
        m_Open.Add(0);
        Travel.C_USER_TRAVEL_LOG_LIST(() =>
        {
            if (Available)
            {
                OnReshreUI();
            }
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_WhileListed.End();
        m_List.Content.DestroyChildren();
    }

    private void OnReshreUI()
    {
        float offset = m_List.Offset;
        m_WhileListed.End();
        m_WhileListed = new Scope();
        m_List.Content.DestroyChildren();
        m_Empty.ActiveSelf = Travel.TravelLogSList.Count == 0;
        m_List.ActiveSelf = Travel.TravelLogSList.Count > 0;
        for (int i = 0; i < Travel.TravelLogSList.Count; i++)
        {
            AddJourney(i, Travel.TravelLogSList[i]);
        }

        m_List.Offset = offset;
    }

    private void AddJourney(int index, USER_TRAVEL_LOG_INFO journey)
    {
        var place = TravelLooks.DestinationOf(journey.DestinationId);
        bool isSpecial = place != null && TravelMgr.KindOf(place.Area) == TravelEnum.SpecialTravel;
        bool isOpen = m_Open.Contains(index);
        var head = new Button($"Journey{index}").OnClicked(() =>
        {
            bool isUnfolded = !m_Open.Remove(index) && m_Open.Add(index);
            OnReshreUI();
            if (isUnfolded)
            {
                var rows = m_List.Content.Children;
                int head = rows.ToList().FindIndex(row => row.Name == $"Journey{index}");
                m_List.BringIntoSight((UINode)rows[head], (UINode)rows[head + 1]);
            }
        });
        head.Sized(0, c_HeaderHeight);
        head.Add(new Surface("Head", Surfaces.Button) { Color = (isSpecial ? Theme.Stop : Theme.Go).Lighten(0.45f) }.Stretched());
        var elves = journey.ElfConfigIds.Select(static id => Tables.DTElfConfig.GetOrDefault(id)).OfType<DRElfConfig>().ToList();
        if (elves.Count > 0)
        {
            m_WhileListed.OpenUIEntity(
                elves[0].ID,
                new UIEntityItemParam { parent = head.Add(Ui.Box(c_ElfSize, c_ElfSize).AtAnchor(0, 0.5f, 14, 4)), IsNotPlayAnim = true }
            );
        }

        head.Add(
            Ui.Text(Texts.Get("UI/Travel/Log/Encapsulate", elves.FirstOrDefault()?.Name ?? "", place?.Name ?? ""), Role.Heading)
                .Named("Text_tip")
                .Stretched(138, 44, 70, 14)
        );
        head.Add(
            Ui.Text(TimeUtility.FormatDate(journey.StartAt, "yyyy-MM-dd HH:mm"), Role.Note).Named("Text_time").Stretched(138, 16, 70, 76)
        );
        head.Add(Ui.FoldArrow(isOpen).AtAnchor(1, 0.5f, -22, 2));
        m_List.Content.Add(head);
        if (isOpen)
        {
            m_List.Content.Add(DetailsOf(journey, elves));
        }
    }

    private UINode DetailsOf(USER_TRAVEL_LOG_INFO journey, List<DRElfConfig> elves)
    {
        var party = Ui.Row().Sized(0, 150);
        party.MainAlign = Align.Center;
        foreach (var elf in elves)
        {
            var slot = party.Add(Ui.Box(118, 146));
            m_WhileListed.OpenUIEntity(
                elf.ID,
                new UIEntityItemParam { parent = slot.Add(Ui.Box(c_ElfSize, c_ElfSize).AtAnchor(0.5f, 1)), IsNotPlayAnim = true }
            );
            slot.Add(
                Ui.Row(Ui.QualityBadge((int)elf.Quality, 30), Ui.Text(Texts.Get("Common/LevelInText", elf.Level), Role.Tiny))
                    .AtAnchor(0.5f, 0)
                    .Sized(104, 34)
            );
        }

        (TravelAttributeType Type, int Value, int Rating)[] results =
        [
            (TravelAttributeType.Knowledge, journey.Knowledge, journey.KnowledgeLevel),
            (TravelAttributeType.Specialty, journey.Specialty, journey.SpecialtyLevel),
            (TravelAttributeType.Temperament, journey.Temperament, journey.TemperamentLevel),
        ];
        var ratings = Ui.Row().Sized(0, 70);
        ratings.MainAlign = Align.Center;
        ratings.Gap = 34;
        foreach (var (type, value, rating) in results)
        {
            ratings.Add(
                Ui.Row(
                    Ui.Picture(TravelLooks.IconOf(type), 50),
                    Ui.Text($"{value}", Role.Heading),
                    Ui.Picture(UIExtension.GetTravelAttributeRating((TravelAttributeRating)rating), 46)
                )
            );
        }

        var details = Ui.Column(party, ratings);
        AddThings(
            details,
            "UI/Travel/Carried",
            journey.StartItemIds.Select(static id =>
                (Id: int.TryParse(id, CultureInfo.InvariantCulture, out int number) ? number : 0, Count: 1)
            )
        );
        AddThings(
            details,
            "UI/Travel/Brought",
            journey
                .RewardIds.Select(static id => (Id: id, Count: 1))
                .Concat(journey.PropReward.Select(static prop => (Id: prop.PropId, Count: prop.Quantity)))
        );
        details.Padding = new Padding(18, 14);
        return details;
    }

    private void AddThings(LinearBox details, string term, IEnumerable<(int Id, int Count)> things)
    {
        const int columns = 6;
        var all = things.Where(static thing => thing.Id != 0).ToList();
        if (all.Count == 0)
        {
            return;
        }

        details.Add(Ui.Text(Texts.Get(term), Role.Soft).Sized(0, 32));
        var grid = Ui.Grid(98, 98).Sized(0, (all.Count + columns - 1) / columns * 108);
        grid.Columns = columns;
        grid.Gap = 10;
        foreach (var (id, count) in all)
        {
            m_WhileListed.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = id,
                    EntityNum = count,
                    Parent = grid.Add(Ui.Box(98, 98)),
                    ItemTransfDeltaSize = new Vector2(98, 96),
                    IsShowQualityBg = true,
                    IsClickable = true,
                    IsNotPlayAnim = true,
                }
            );
        }

        details.Add(grid);
    }
}
