namespace Vantry.Game;

/// <summary>A carousel of pages, with the largest one in front. A drag turns it by one page.</summary>
public sealed class RotationPageView : UINode
{
    private readonly Func<IEnumerable<PageBase>> m_CreatePages;
    private readonly List<PageBase> ItemList = [];
    private readonly List<ItemPosData> ItemPosList = [];

    /// <param name="createPages">Creates the pages each time the carousel is shown.</param>
    public RotationPageView(Func<IEnumerable<PageBase>> createPages)
        : base("RotationPageView") => m_CreatePages = createPages;

    public Vector2 ItemSize { get; set; } = new(300, 420);

    /// <summary>The distance between pages.</summary>
    public float OffSetX { get; set; } = 20;
    public float ScareMax { get; set; } = 2;
    public float ScareMin { get; set; } = 1;

    /// <summary>The place of each page in a carousel. Larger pages are in front of smaller ones.</summary>
    public static List<ItemPosData> GetPagePositions(int count, float length, float scareMax, float scareMin)
    {
        float[] ratios = [.. Enumerable.Range(0, count).Select(i => i / (float)count)];
        float[] scales = [.. ratios.Select(ratio => GetScaraTimes(ratio, scareMax, scareMin))];
        int[] ranks = [.. Enumerable.Range(0, count).OrderBy(i => scales[i])];
        return [.. ratios.Select((ratio, i) => new ItemPosData(GetX(ratio, length), scales[i], Array.IndexOf(ranks, i)))];
    }

    protected override void OnEnable()
    {
        ItemList.ForEach(static page => page.Destroy());
        ItemList.Clear();
        ItemList.AddRange(m_CreatePages());
        ItemPosList.Clear();
        ItemPosList.AddRange(GetPagePositions(ItemList.Count, (ItemSize.X + OffSetX) * 4, ScareMax, ScareMin));
        for (int i = 0; i < ItemList.Count; i++)
        {
            var page = Add(ItemList[i]);
            page.Index = i;
            page.AddEventlistenr(Change);
            page.SetPositon02(ItemPosList[i]);
        }

        Stack();
    }

    private static float GetX(float ratio, float length) =>
        length
        * ratio switch
        {
            <= 0.25f => ratio,
            < 0.75f => 0.5f - ratio,
            _ => ratio - 1,
        };

    private static float GetScaraTimes(float ratio, float max, float min) =>
        ratio == 0 ? MathF.Min(max - min, 1) : MathF.Max(1 - ratio, ratio) * (max - min);

    private void Change(float offX)
    {
        int step = offX > 0 ? 1 : -1;
        foreach (var page in ItemList)
        {
            page.Index = (page.Index + step + ItemList.Count) % ItemList.Count;
            page.SetPositon(ItemPosList[page.Index]);
        }

        Stack();
    }

    private void Stack()
    {
        foreach (var page in ItemList.OrderBy(page => ItemPosList[page.Index].Order))
        {
            page.SetAsLastSibling();
            page.SetSelectPool(page.Index == 0);
        }
    }
}
