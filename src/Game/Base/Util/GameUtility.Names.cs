/*
 * Makes up Chinese names for players from a surname and one or two further characters. The tables
 * are split once, when the class is initialized, and AnyOf then draws evenly among their entries,
 * so a surname of two characters is as likely as one of a single character.
 */
namespace Vantry.Game;

public static partial class GameUtility
{
    // Names that are listed twice are chosen twice as often.
    private static readonly string[] s_SurnameArray =
    [
        .. "司马 欧阳 端木 上官 独孤 夏侯 尉迟 赫连 皇甫 公孙 慕容 长孙 宇文 司徒 轩辕 百里 呼延 令狐 诸葛 南宫 东方 西门".Split(' '),
        .. SplitCharacters(
            "李王张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧程曹袁邓许傅沈曾彭吕苏卢蒋蔡丁魏薛叶阎余潘杜夏钟汪田任姜范方石姚谭廖邹熊金陆郝孔白崔康毛邱秦江史顾侯邵孟龙万段雷钱汤尹黎易常武戴贾"
        ),
    ];

    private static readonly string[] s_Male1Array = SplitCharacters(
        "峰不近小千万百一求笑双凌伯仲叔飞晓昌霸冲志留九子立小云文安博才光弘华清灿俊凯乐良明健辉天星永玉英真修义雪嘉成傲欣逸飘凌青火森杰思智辰元夕苍劲巨潇紫邪尘"
    );
    private static readonly string[] s_Male2Array = SplitCharacters(
        "败悔南宝仞刀斐德云天仁岳宵忌爵权敏阳狂冠康平香刚强凡邦福歌国和康澜民宁然顺翔晏宜怡易志雄佑斌河元墨松林之翔竹宇轩荣哲风霜山炎罡盛睿达洪武耀磊寒冰潇痕岚空"
    );
    private static readonly string[] s_Female1Array = SplitCharacters(
        "思冰夜依小香绿向映含曼春醉之新雨天如若涵亦采冬安芷绮雅飞又寒忆晓乐笑妙元碧翠初怀幻慕秋语觅幼灵傲冷沛念寻水紫易惜诗青雁盼尔以雪夏凝丹迎问宛梦怜听巧静"
    );
    private static readonly string[] s_Female2Array = SplitCharacters(
        "烟琴蓝梦丹柳冬萍菱寒阳霜白丝南真露云芙筠容香荷风儿雪巧蕾芹灵卉夏岚蓉萱珍彤蕊曼凡兰晴珊易妙旋芷柔雁双竹凝瑶安春之天山梅槐烟琴蓝莲薇翠桃文雨青绿秋波枫晓月星"
    );

    /// <summary>
    /// Either sex is equally likely; it only decides which tables are used.
    /// </summary>
    public static string RandomName() => RandomName(Random.Shared.Next(2) == 0);

    public static string RandomName(bool isMale)
    {
        string name = AnyOf(s_SurnameArray) + AnyOf(isMale ? s_Male1Array : s_Female1Array);
        // Next gives 1 to 10, and 3, 6 and 9 are divisible by three, so three names in ten end
        // after the first given character.
        return Random.Shared.Next(1, 11) % 3 == 0 ? name : name + AnyOf(isMale ? s_Male2Array : s_Female2Array);
    }

    private static string AnyOf(string[] names) => names[Random.Shared.Next(names.Length)];

    private static string[] SplitCharacters(string characters)
    {
        // Goes by text elements, since a rare character can take two chars and would be torn apart
        // if split by char.
        var elements = StringInfo.GetTextElementEnumerator(characters);
        List<string> list = [];
        while (elements.MoveNext())
        {
            list.Add(elements.GetTextElement());
        }

        return [.. list];
    }
}
