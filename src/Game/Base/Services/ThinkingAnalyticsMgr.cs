using User;

namespace Vantry.Game;

/// <summary>Tells a statistics service what players do. There is none: it stays in this program's log.</summary>
public static class ThinkingAnalyticsMgr
{
    public static void login(string uid) => Track("UserLogin " + uid);

    /// <summary>A new player, and what everybody begins with.</summary>
    public static void register(S_INIT_USER_INFO user)
    {
        Track("UserRegister");
        SetUserName(user.NickName);
        SetLevel(user.Level);
        SetPower(user.Power);
        SetZhenZhu(user.Gold);
        SetSongMu(user.Wood);
        SetYuBi(user.Diamond);
        SetZhenZhu_Capacity(user.GoldLimit);
        SetSongMu_Capacity(user.WoodLimit);
        SetHandbookPoint(user.HandbookPoint);
        SetFavorability(user.ElfFavorLevelAll);
        SetTravelLevel(1);
    }

    public static void SetUserName(string name) => UserSet("User_Nickname", name);
    public static void SetLevel(int level) => UserSet("Level", level);
    public static void SetPower(int power) => UserSet("Power", power);
    public static void SetZhenZhu(int gold) => UserSet("ZhenZhu", gold);
    public static void SetSongMu(int wood) => UserSet("SongMu", wood);
    public static void SetYuBi(int diamond) => UserSet("YuBi", diamond);
    public static void SetZhenZhu_Capacity(int maxGold) => UserSet("ZhenZhu_Capacity", maxGold);
    public static void SetSongMu_Capacity(int maxWood) => UserSet("SongMu_Capacity", maxWood);
    public static void SetHandbookPoint(int handbookPoint) => UserSet("HandbookPoint", handbookPoint);
    public static void SetClothHandbookPoint(int dressHandbookPoint) => UserSet("ClothHandbookPoint", dressHandbookPoint);
    public static void SetFavorability(int elfFavorAllLevel) => UserSet("Favorability", elfFavorAllLevel);
    public static void SetTravelLevel(int level) => UserSet("TravelLevel", level);
    public static void SetVIPLevel(int level) => UserSet("VIPLevel", level);
    public static void LevelUp() => Track("LevelUp");

    private static void UserSet<T>(string key, T value) => Log.Debug($"{key}: {value}");
    private static void Track(string name) => Log.Debug(name);
}
