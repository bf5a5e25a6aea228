using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.GetMatchSuperElevenPropForm)]
    private static object Pins() => CurrencyType.MatchSuperElevenEliminateItem;

    [Sample(UIFormId.SyntheticBigWatermelonSettlementForm)]
    private static object AllAwake() => new SyntheticBigWatermelonSettlementFormParam(1.4f, 1260, 46);

    [Sample(UIFormId.ClawRrewardForm)]
    private static object Pillow() => new ClawRreward("0A1B2C3D4E", Texts.Get("Event/Pillow/2"), 0, "content/Pictures/Pillow2.png");
}
