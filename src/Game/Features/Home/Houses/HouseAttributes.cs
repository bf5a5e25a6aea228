namespace Vantry.Game;

/// <summary>
/// The attributes in the corner of a building's form: its comfort, and the bonuses by source. A single bonus says what it does; a tap shows the details.
/// </summary>
internal sealed class HouseAttributes : UINode
{
    private const float c_Height = 44;
    private const float c_Step = 54;
    private const float c_BelowSign = 76;
    private const float c_TipWidth = 340;

    private UINode? m_Tip;

    public HouseAttributes()
        : base("Attributes", 1, 1) { }

    public void Show(BuildItemCtrl house)
    {
        DestroyChildren();
        m_Tip = null;
        if (house.Info.IsBuildingToBeRepaired)
        {
            return;
        }

        float comfort = ComfortOf(house);
        if (comfort > 0)
        {
            AddPill(
                "Comfort",
                Ui.Pill("EntityUI/Comfort", GameUtility.ConversionUnitOfQuantity((int)comfort, 4), c_Height),
                0,
                static () => GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Comfort)
            );
        }

        float top = c_BelowSign;
        var sources = SourcesOf(house);
        foreach (var (source, values) in sources)
        {
            if (GameEntry.ConfigTable.Tables.DTAttrSource.GetOrDefault(source) is { } row)
            {
                top += c_Step;
                float below = top;
                string[] told = [.. DescriptionsOf(values)];
                // Where two sources do the same, their names tell them apart.
                bool isClear = sources.Values.Count(other => DescriptionsOf(other).SequenceEqual(told)) == 1;
                string name = Texts.Get(row.KeyName);
                string label =
                    told.Length > 1 ? name
                    : isClear ? told[0]
                    : $"{name} {values.Select(static pair => pair.Key.ValueTxt(pair.Value)).Single()}";
                var pill = Ui.Pill(row.SourceIcon, label, c_Height);
                AddPill($"Source{source}", pill, c_Step - below, () => ShowTip(row, values, below));
            }
        }
    }

    private void AddPill(string name, UINode pill, float y, Action tapped) =>
        Add(new Button(name).OnClicked(tapped).Sized(pill.SizeDelta.X, c_Height).AtAnchor(0, 1, 0, y)).Add(pill.Stretched());

    /// <summary>The comfort of the building itself plus that of each of its levels.</summary>
    private static float ComfortOf(BuildItemCtrl house)
    {
        float comfort = house.ItemDef is DRItemDef row ? row.Comfort : 0;
        for (int level = 1; level <= house.BuildInfo.Level; level++)
        {
            comfort +=
                GameEntry
                    .ConfigTable.Tables.DTBuildLevel.Get(house.BuildDef.BuildID, level)
                    ?.Attr.Where(static attr => attr.Attr_Ref?.AttrType == AttrType.ComfortAttr)
                    .Sum(static attr => (float)attr.Num)
                ?? 0;
        }

        return comfort;
    }

    /// <summary>The values of each attribute, by source.</summary>
    private static SortedDictionary<int, Dictionary<DRAttributeDef, float>> SourcesOf(BuildItemCtrl house)
    {
        var sources = new SortedDictionary<int, Dictionary<DRAttributeDef, float>>();
        void Count(int source, DRAttributeDef attribute, float value)
        {
            sources.TryAdd(source, []);
            sources[source][attribute] = sources[source].GetValueOrDefault(attribute) + value;
        }

        foreach (var row in GameEntry.ConfigTable.Tables.DTAttributeDef.DataList.Where(row => row.ConfigID == house.BuildDef.BuildID))
        {
            foreach (var (source, value) in UserDataManager.Instance.GetAttr(row.AttrType, row.ID)?.Source ?? [])
            {
                Count(source, row, value);
            }
        }

        foreach (var attr in house.WorkInBuildElfInfo?.DRElf.WorkAttr ?? [])
        {
            if (attr.Attr_Ref is { } row)
            {
                Count(AttributeSource.Elf, row, (float)attr.Num);
            }
        }

        return sources;
    }

    private static IEnumerable<string> DescriptionsOf(Dictionary<DRAttributeDef, float> values) =>
        values.Select(static pair => pair.Key.GetDesc(pair.Value));

    private void ShowTip(DRAttrSource source, Dictionary<DRAttributeDef, float> values, float y)
    {
        if (m_Tip is { IsDestroyed: false })
        {
            return;
        }

        string text = string.Join('\n', DescriptionsOf(values).Prepend(Texts.Get(source.KeyName)));
        m_Tip = Add(
            Ui.Card()
                .With(Ui.Paragraph(text, Role.Note).Stretched(22, 12, 22, 12))
                .Sized(c_TipWidth, 30 + 30 * (values.Count + 1))
                .Named("BuildFormAttrSourceTip")
                .AtAnchor(0, 1, 0, -y)
        );
        m_Tip.Attach(new UIOutAreaClickButton()).OnOutAreaClick += m_Tip.Destroy;
    }
}
