using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.LevelCongratulationReceiveForm)]
    private static object Find() => GameEntry.ConfigTable.Tables.DTStageItemDef[1200103];

    [Sample(UIFormId.LevelCongratulationWinForm)]
    private static object Won() => new ParamReward(Rewards);
}
