namespace Vantry.Game;

/// <summary>Describes the privileges of VIP levels in words.</summary>
internal static class VipRights
{
    public static void ShowPrivileges(LinearBox list, DRVIPConfig row) => ShowPrivileges(list, [row]);

    /// <summary>
    /// Shows the privileges of several levels together. Of some kinds only the largest counts, and a privilege that several levels name
    /// counts once.
    /// </summary>
    public static void ShowPrivileges(LinearBox list, IEnumerable<DRVIPConfig> levels)
    {
        list.DestroyChildren();
        foreach (
            var same in levels
                .SelectMany(static row => row.VIPRights_Ref)
                .OfType<DRRightsTotal>()
                .Distinct()
                .GroupBy(static right => right.NewRightsType)
        )
        {
            int count = same.First().CoverEnble
                ? same.Max(static right => right.NewRightsCount)
                : same.Sum(static right => right.NewRightsCount);
            list.Add(Ui.Row(Ui.Tick(30), Ui.Text(Texts.Get(same.First().KeyName, count), Role.Note).Flexible()));
        }

        if (list.Children.Count == 0)
        {
            list.Add(Ui.Text(Texts.Get("Common/None"), Role.Soft));
        }
    }
}
