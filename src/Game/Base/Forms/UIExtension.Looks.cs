namespace Vantry.Game;

// The pictures, effects, colours and words for qualities, ratings and kinds.
public static partial class UIExtension
{
    private static readonly string[] s_QualityColors = ["B2FF7F", "91F3FF", "EB8CFF", "FFE955", "FF6F6F"];

    public static string GetQualityFrameSpritePath(int quality) =>
        "Common/t_wp_pjk_" + (quality == -2 ? "kong" : Ui.QualityLetters.ElementAtOrDefault(quality) ?? "None");

    public static string GetHighlightFrameSpritePath() => "Common/t_wp_pjk_light";

    public static string GetQualitypjSpritePath(int quality) => $"Common/t_pj_{GetQualityNumber(quality)}";

    public static string GetQualityElfListSpritePath(int quality) => $"ElfList/jllb_icon_lv_{GetQualityNumber(quality)}";

    public static SKColor GetQualityColor(int quality) => SKColor.Parse(GetQualityColorToString(quality));

    public static string GetQualityColorToString(int quality) => s_QualityColors.ElementAtOrDefault(quality) ?? "FFFFFF";

    public static string GetQualityStr(int quality) =>
        Texts.Get("Common/QualityLetter/" + (Ui.QualityLetters.ElementAtOrDefault(quality) ?? "C"));

    public static string GetQualityLaunge(Quality quality) => QualityWords.GetQualityLaunge(quality);

    public static string GetQualityIllustratedSpritePath(int quality) =>
        "PackageIllustratedBig/tj_hcl_jl_bg" + (quality is >= 0 and <= 4 ? $"_{quality + 1}" : "");

    /// <summary>The effect behind items of a high quality; "" for others.</summary>
    public static string GetQualityPrefabPath(int quality) =>
        quality switch
        {
            2 => "Effect/Common/UICongratListEffPurple",
            3 => "Effect/Common/UICongratListEffOrange",
            4 => "Effect/Common/UICongratListEffRed",
            _ => "",
        };

    public static string GetQualityDrawCardSpritePath(int quality) =>
        "Effect/Gacha/DrawCardResult"
        + quality switch
        {
            1 => "Blue",
            2 => "Purple",
            3 => "Yellow",
            4 => "Red",
            _ => "Green",
        };

    /// <summary>The word for the luck of an event on a journey, in its colour.</summary>
    public static string GetEventLevelLog(int level)
    {
        string color = level switch
        {
            0 => "B2E789",
            1 => "83D5E1",
            2 => "FE944C",
            _ => "FF7267",
        };
        return $"<color=#{color}>{GetEventLevelWord(level)}</color>";
    }

    /// <summary>The word for the luck of an event on a journey, without a colour.</summary>
    public static string GetEventLevelWord(int level) =>
        Texts.Get(
            level switch
            {
                0 => "UI/Travel/BadLuck",
                1 => "UI/Travel/SomeLuck",
                _ => "UI/Travel/GreatLuck",
            }
        );

    public static SKColor GetEventLevelLogColor(int level) =>
        SKColor.Parse(
            level switch
            {
                0 => "FBFFF6",
                1 => "D3FFFE",
                2 or 3 => "FFED8D",
                _ => "FF7267",
            }
        );

    public static string GetEventLevel(int level) =>
        "Effect/MiniGame/EventLevelAppear"
        + level switch
        {
            0 => "D",
            1 => "C",
            _ => "A",
        };

    public static string GetTravelAttributeRating(TravelAttributeRating rating) =>
        $"Travel/3.0/cy_pj_icon_{((int)rating is >= 2 and <= 4 ? (int)rating : 1)}";

    public static string GetTravelEventIcon(string name) => "Travel/EventIcon/" + name;

    public static string GetMiniGameRatingIcon(MiniGameRating rating) =>
        $"MiniGame/xyx_pj_{((int)rating is >= 1 and <= 4 ? (int)rating : 4)}";

    public static string GetTriggerPackFormBg(int type) =>
        "TriggerPack/cfslb_bg_"
        + type switch
        {
            1 => 3,
            3 => 4,
            _ => 1,
        };

    public static string GetTriggerPackFormTitle(int type) =>
        "TriggerPack/cfslb_bt_"
        + type switch
        {
            3 => 3,
            2 => 1,
            _ => 2,
        };

    public static string GetTriggerPackFormIcon(string name) => "TriggerPack/" + name;

    public static string GetTimeLimitPackUIIcon(string name) => "TimeLimitPack/" + name;

    public static string GetUnlimitPackUIIcon() => "MainUI/FunctionIcon_Unlimit";

    public static string GetUnlimitPackTitleImgPath(string name) => "UnlimitPack/" + name;

    /// <summary>The icon of a meter over an item.</summary>
    public static string GetUIProgressMeterIcon(UIProgressMeterType type) =>
        type switch
        {
            UIProgressMeterType.ElfHarvest => "wp_jdt_shz",
            UIProgressMeterType.ElfBuilding or UIProgressMeterType.Building => "wp_jdt_jjz",
            UIProgressMeterType.Sleeping => "wp_jdt_xxz",
            UIProgressMeterType.Dead => "wp_jdt_zyd",
            _ => "wp_jdt_3",
        };

    public static string GetItemSourceIcon(ItemSource source) =>
        source switch
        {
            ItemSource.Backpack => "Common/tj_icon_xn",
            ItemSource.Operate => "Common/jy_icon_frd",
            _ => "Common/jy_ly_hcd",
        };

    public static string GetSocialClubIcon(int emblem) => $"SocialClub/st_sttx_{(emblem is >= 2 and <= 7 ? emblem : 1)}";

    public static string GetSocialClubLevelBg(int level) => $"SocialClub/st_lv_bg_{level}";

    public static string GetSocialClubLevelBg1(int level) => $"SocialClub/st_lv_bg_{level}b";

    public static string GetSocialClubTag(int tag) => Texts.Get($"UI/Guild/Tag/{(tag is >= 1 and <= 6 ? tag : 0)}");

    public static string GetDishesTagIcon(DishesTag tag) => $"Common/jy_cf_wei_{((int)tag is >= 1 and <= 6 ? (int)tag : 6)}";

    public static string GetClubCompeteSpinePrefabPath(int grade) =>
        "Effect/GuildRank/GuildRank"
        + grade switch
        {
            2 => "C",
            3 => "B",
            4 => "A",
            _ => "D",
        };

    public static string GetMainPlotChapterImgPath(string name) => "MainPlot/ChapterImg/" + name;

    public static string GetElfExpressionSpritePath(string name) => "PackageElfExpression/" + name;

    public static string GetFriendIntimacyLevel(string icon) => "Friends/Gift/" + icon;

    private static int GetQualityNumber(int quality) => quality is >= 0 and <= 4 ? quality + 1 : 1;
}
