namespace Vantry.Game;

/// <summary>
/// Lists the kinds of elves of which the player has an elf or an egg, the rarest first. A tap shows them in the list of elves.
/// </summary>
public sealed class OverviewForm : UGuiForm
{
    private const int c_Columns = 4;
    private const float c_HeaderHeight = 66;
    private const float c_RowHeight = 178;

    // The rarest elf stands in front, and two others behind it.
    private static readonly (float X, float Y, float Size)[] s_Heroes = [(375, 428, 280), (185, 402, 220), (565, 402, 220)];

    private readonly List<(Quality Quality, int[] Chains)> m_Rows = [];
    private readonly HashSet<Quality> m_Collapsed = [];
    private ListView m_Adapter = null!;
    private UINode m_Heroes = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/ElfList/Overview"), Scenery.Hollow, 900) { MinHeight = 420, Close = Close };
        page.Scene.Add(new UINode("Heroes").As(out m_Heroes).Stretched());
        m_Adapter = page.SetContent(
            new ListView(static () => new UINode("Row"), Bind)
            {
                CellSize = new Vector2(0, c_RowHeight),
                Gap = 10,
                HeightOf = i => m_Rows[i].Chains.Length == 0 ? c_HeaderHeight : c_RowHeight,
            }
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Collapsed.Clear();
        ResetData(false);
        int[] chains = [.. m_Rows.SelectMany(static row => row.Chains).Take(s_Heroes.Length)];
        for (int i = chains.Length - 1; i >= 0; i--)
        {
            var (x, y, size) = s_Heroes[i];
            m_Heroes.Add(new ElfView($"{chains[i]}", i == 0 ? ElfBody.Cute : ElfBody.Idle, size, i == 2).StandingAt(x, y));
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_Adapter.SetCount(0);
        m_Heroes.DestroyChildren();
    }

    private void ResetData(bool keepsPlace)
    {
        m_Rows.Clear();
        foreach (var (quality, chains) in ElfListManager.Instance.EggAndElfQualityChainDic.OrderByDescending(static each => each.Key))
        {
            m_Rows.Add((quality, []));
            m_Rows.AddRange(m_Collapsed.Contains(quality) ? [] : chains.Chunk(c_Columns).Select(row => (quality, row)));
        }

        m_Adapter.SetCount(m_Rows.Count, keepsPlace);
    }

    private void Bind(UINode row, int index)
    {
        var (quality, chains) = m_Rows[index];
        row.DestroyChildren();
        if (chains.Length == 0)
        {
            row.With(
                Ui.Card().Stretched(),
                Ui.QualityBadge((int)quality, 44).AtAnchor(0, 0.5f, 14),
                Ui.FoldArrow(!m_Collapsed.Contains(quality)).AtAnchor(1, 0.5f, -16),
                new Button($"Category{quality}").OnClicked(() => Fold(quality)).Stretched()
            );
            return;
        }

        for (int i = 0; i < chains.Length; i++)
        {
            int chain = chains[i];
            row.Add(
                new Button($"Kind{chain}")
                    .OnClicked(() => Jump(chain))
                    .FromTopLeft(6 + i * 172, 0, 166, c_RowHeight)
                    .With(
                        new Surface("Pill", PageSurfaces.Pill).FromTopLeft(18, 0, 130),
                        new Portrait($"Elf/{chain}").FromTopLeft(22, 4, 122),
                        Ui.Text(Texts.Get($"Elf/{chain}"), Role.Note, 0.5f).FromTopLeft(0, 134, 166, 36)
                    )
                    .WithRedDot(-18, -4, $"{chain}")
            );
        }
    }

    private void Fold(Quality quality)
    {
        if (!m_Collapsed.Remove(quality))
        {
            m_Collapsed.Add(quality);
        }

        ResetData(true);
        m_Adapter.BringRowsIntoSight(m_Rows.FindIndex(row => row.Quality == quality), m_Rows.FindLastIndex(row => row.Quality == quality));
    }

    private void Jump(int chain)
    {
        Close();
        ElfListManager.Instance.OverviewFormJump(chain);
    }
}
