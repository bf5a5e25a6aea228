namespace Vantry.Game;

/// <param name="configId">An elf, or one of its dresses.</param>
public readonly record struct ElfDressAndConfigsId(int configId, Quality quality);

/// <summary>Chooses the elves that others see in the player's profile.</summary>
public sealed class ElfDisplaySelectForm : UGuiForm
{
    /// <summary>The level from which on elves can wear dresses.</summary>
    private const int c_DressLevel = 6;

    private readonly List<int> m_ElfIds = [];
    private readonly List<int> m_SelectedElfIds = [];
    private readonly List<ElfDressAndConfigsId> m_DRElfConfigs = [];
    private ElfPodium m_Podium = null!;
    private LinearBox m_ToggleQualitys = null!;
    private ListView m_LoopScrollInit = null!;

    // -1 shows all.
    private int m_CurrSelectedQualityIndex = -1;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void UIMaskClose() => OnBtnClose();

    protected override UINode Build()
    {
        m_LoopScrollInit = new ListView(() => new ElfDisplaySelectFormCell(OnSelect), OnCellInit)
        {
            Columns = 4,
            CellSize = new Vector2(164, 176),
            Gap = 8,
            ShowsBar = false,
            ContentPadding = new Padding(2, ElfView.HatRoom, 2, 4),
            EmptyState = ElfView.EmptyListHint(),
            Recycled = static cell => ((ElfDisplaySelectFormCell)cell).Close(),
        }.Named("ListElfs");
        m_ToggleQualitys = Ui.Tabs(OnQuality, [Texts.Get("Common/All"), .. Ui.QualityLetters]);
        var page = new ScenePage(Texts.Get("UI/UserInfo/ElvesOnShow"), Scenery.Parlour, 890)
        {
            MinHeight = 440,
            MaxZoom = 1.06f,
            Close = OnBtnClose,
        };
        page.Scene.Add(new ElfPodium().As(out m_Podium).Stretched());
        page.SetContent(Ui.Column(m_ToggleQualitys, m_LoopScrollInit.Flexible()));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_SelectedElfIds.AddRange(UserDataManager.Instance.GetDisplayElfs());
        m_ElfIds.AddRange(m_SelectedElfIds);
        m_ElfIds.AddRange(
            IllustratedManager
                .Instance.m_HandbookCollectedConfigIds.Where(id =>
                    Tables.GetConfigIdType(id) == ConfigIdType.ElfId && !m_SelectedElfIds.Contains(id)
                )
                .Select(Find)
                .OfType<DRElfConfig>()
                .OrderByDescending(static row => row.Quality)
                .Select(static row => row.ID)
        );
        RefreshSlots();
        ((Tab)m_ToggleQualitys.Children[0]).SetSilently(true);
        OnQuality(0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_ElfIds.Clear();
        m_SelectedElfIds.Clear();
        RefreshSlots();
        m_LoopScrollInit.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private void OnQuality(int tab)
    {
        m_CurrSelectedQualityIndex = tab - 1;
        m_DRElfConfigs.Clear();
        foreach (int id in m_ElfIds)
        {
            if (Find(id) is not { } row || m_CurrSelectedQualityIndex >= 0 && (int)row.Quality != m_CurrSelectedQualityIndex)
            {
                continue;
            }

            m_DRElfConfigs.Add(new ElfDressAndConfigsId(row.ID, row.Quality));
            if (row.Level >= c_DressLevel && UserDataManager.Instance.DicChainInfo.TryGetValue(row.KeyChain, out var dresses))
            {
                m_DRElfConfigs.AddRange(
                    dresses
                        .Select(Tables.DTElfCloth.GetOrDefault)
                        .OfType<DRElfCloth>()
                        .Select(static dress => new ElfDressAndConfigsId(dress.ElfClothID, dress.Quality))
                        .Except(m_DRElfConfigs)
                        .ToArray()
                );
            }
        }

        m_LoopScrollInit.SetCount(m_DRElfConfigs.Count);
    }

    private void OnCellInit(UINode cell, int place)
    {
        var (id, quality) = m_DRElfConfigs[place];
        bool isSelected = m_SelectedElfIds.Contains(id);
        ((ElfDisplaySelectFormCell)cell).Init(id, quality, isSelected, !isSelected && m_SelectedElfIds.Count >= ProfileRules.MaxShownElves);
    }

    private void OnSelect(int configId, bool isSelected)
    {
        if (!isSelected)
        {
            m_SelectedElfIds.Remove(configId);
        }
        else if (m_SelectedElfIds.Count < ProfileRules.MaxShownElves)
        {
            m_SelectedElfIds.Add(configId);
        }

        m_LoopScrollInit.Rebind();
        RefreshSlots();
    }

    private void RefreshSlots() =>
        m_Podium.Show(
            [
                .. Enumerable
                    .Range(0, ProfileRules.MaxShownElves)
                    .Select(place => m_SelectedElfIds.ElementAtOrDefault(place))
                    .Select(static id => Tables.DTElfConfig.GetOrDefault(id)?.FigureName ?? Tables.DTElfCloth.GetOrDefault(id)?.Prefab),
            ],
            place => OnSelect(m_SelectedElfIds[place], isSelected: false)
        );

    private void OnBtnClose()
    {
        var player = UserDataManager.Instance;
        if (!m_SelectedElfIds.SequenceEqual(player.GetDisplayElfs()))
        {
            player.C_UPDATE_ELF_SHOW(m_SelectedElfIds);
        }

        Close();
    }

    private static DRElfConfig? Find(int configId)
    {
        var row = Tables.DTElfConfig.GetOrDefault(configId);
        if (row == null)
        {
            Log.Error($"精灵配置表不存在配置id为 {configId} 的配置信息");
        }

        return row;
    }
}
