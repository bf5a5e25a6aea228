using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static readonly Scope s_Game = new("Gallery");

    private static void Sheet(params ReadOnlySpan<UINode> rows)
    {
        var column = Ui.Column(rows);
        column.Cross = Align.Start;
        GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Node.Add(Ui.Panel().Over(20, 60, 20, 60).With(column.Over(40, 40, 40, 40)));
    }

    [OverMap("currencies")]
    private static void Currencies()
    {
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.Gold, 123456);
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.Wood, 700);
        UINode purses = Ui.Box(620, 60), shop = Ui.Box(620, 60), rows = Ui.Column().Sized(620, 0);
        CurrencyType[] types = [CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond, CurrencyType.TravelTicket];
        for (int i = 0; i < types.Length; i++)
        {
            var at = new Vector2(0.14f + i * 0.25f, 0.5f);
            s_Game.OpenUISubView(UISubViewId.CommonCurrencyOrPropsColumn, new CommonCurrencyOrPropsColumnParam(types[i], purses, at, at, Vector2.Zero));
        }
        shop.Add(new CommonCurrencyColumn(CurrencyType.Diamond).At(0, 0.5f, 14));
        ChannelRows.Fill(s_Game, rows, 1, true, 20);
        Sheet(purses, shop, rows);
    }
}
