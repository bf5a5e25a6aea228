namespace Vantry.Game;

/// <summary>What players read if their island or their login can't be opened.</summary>
internal static class StartProblem
{
    public static string Describe(Exception error) =>
        error switch
        {
            IslandLostException lost => Texts.Translate(
                "这里的一部分进度已经读不出来，也没有备份。损坏的文件保存在这里：{0}。再试一次，游戏就会从剩下的部分继续；如果坏的是你的小岛，就会开始一座新的。",
                lost.KeptAs
            ),
            UnauthorizedAccessException => Texts.Translate(
                "这里有个文件属于另一个用户，游戏读不了，也不会改动它。等你又能读它了，一切都还是原样。（{0}）",
                error.Message
            ),
            _ => error.Message,
        };
}
