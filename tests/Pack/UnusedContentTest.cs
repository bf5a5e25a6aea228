/*
 * Builds content in which each kind of thing is there both used and unused, together with a piece
 * of code that uses some of it. FindUnused must then name the unused ones and nothing else. The
 * uses are deliberately indirect: through other tables, through names put together in code, or
 * through one effect that contains another.
 */
using Vantry.Packing;

namespace Vantry.Tests.Packing;

public sealed class UnusedContentTest : IDisposable
{
    private const string c_TextHeader = "key\ten\tzh-Hans\tzh-Hant\tko\n";

    private readonly Fixture m_World = new();

    public void Dispose() => m_World.Dispose();

    [Fact]
    public void WhatNobodyAsksForIsToldWithItsPlace()
    {
        // Tap and deep-bell are asked for in code as SoundId.Tap and SoundId.DeepBell, and rain by
        // the weather below through its Id 4. Nobody asks for drum.
        m_World.Write(
            "Tables/Sound.json",
            """[{ "Id": 1, "AssetName": "tap" }, { "Id": 2, "AssetName": "deep-bell" }, { "Id": 3, "AssetName": "drum" }, { "Id": 4, "AssetName": "rain" }]"""
        );
        m_World.Write("Tables/Weather.json", """[{ "ID": 1, "WeatherAudio": 4, "KeyDesc": "Sky/Rain" }]""");
        // Scene_Id is used as Constants.SceneId, so names have to match without the underscore.
        m_World.Write("Tables/GlobalConstant.json", """[{ "Patience": 3, "Scene_Id": 1, "Hurry": 2 }]""");
        m_World.Write(
            "Tables/StoreProduct.json",
            """[{ "ID": 1, "CostCurrency": 1 }, { "ID": 2, "CostCurrency": 57 }, { "ID": 3, "CostCurrency": 22 }, { "ID": 4, "CostCurrency": 31 }]"""
        );
        // Here 31 is an ID, an amount and a weight, but never the thing that is given. Finding the
        // number somewhere isn't enough to count as a use.
        m_World.Write("Tables/RewardGroup.json", """[{ "ID": 31, "RewardList": [[[1, 31]]], "RewardWeightGroup": [[31, 5]] }]""");
        m_World.Write("Packed/RewardGroup.json", """[{ "ID": 9, "RewardList": [[{ "ID": 57, "Num": 2 }]], "Num": 31 }]""");
        // Spark is used only because Glow has it, and Glow because the code shows it.
        m_World.Write("Effects.json", """[{ "Name": "Spark" }, { "Name": "Glow", "With": ["Spark"] }, { "Name": "Smoke" }]""");
        m_World.Write("Pictures/ui.tsv", "name\nShop/Coins\nShop/7\nShop/Cloud\n");
        // Nothing here asks for the fixture's own text, so it would add a line to the result.
        m_World.Delete("Texts/Item.tsv");
        m_World.Write("Texts/Sky.tsv", c_TextHeader + "Rain\nFog\n");
        m_World.Write("Texts/Help.tsv", c_TextHeader + "Title1\nTitle2\nPack/Coins/Text\nPack/Cloud/Text\nEnd\n");
        m_World.Write("Server/Texts/Wish.tsv", c_TextHeader + "900001/Hello\n900001/Bye\n");
        // A sound with a number behind it goes with its base name: tap-2 is used because tap is,
        // drum-2 falls with drum.
        foreach (string sound in (ReadOnlySpan<string>)["tap", "tap-2", "drum-2", "rain"])
        {
            m_World.Write($"Sounds/{sound}.ogg", "OggS");
        }

        // "Shop/" + kind stands for Shop/Coins and Shop/7, as kind can be either, but not for
        // Shop/Cloud. Title with 2 covers Title1 and Title2, and {who} matches any first part, so
        // 900001/Hello is used and 900001/Bye isn't.
        m_World.Write(
            "Code/Shop.cs",
            """"
            Play(SoundId.Tap); Play(SoundId.DeepBell); Wait(Constants.Patience); Open(Constants.SceneId);
            Show("Effect/Glow"); Picture("Shop/" + kind); string kind = isRich ? "Coins" : "7";
            Title("Help/Title", 2); Text($"Help/Pack/{kind}/Text"); Say($"Wish/{who}/Hello"); Give(CurrencyType.YuanBao, 5);
            """"
        );

        // Only the place in front of ": " is compared, not the wording. Ordinal order puts
        // capitals first, which is why ui.tsv comes last.
        Assert.Equal(
            [
                "Effects.json:Smoke",
                "GlobalConstant.json:Hurry",
                "Help.tsv:End",
                "Help.tsv:Pack/Cloud/Text",
                "ItemCurrencyDef.json:GuildCoin",
                "Sky.tsv:Fog",
                "Sound.json:drum",
                "Sounds:drum-2",
                "Wish.tsv:900001/Bye",
                "ui.tsv:Shop/Cloud",
            ],
            m_World.FindUnused("Code").Select(static problem => problem.Split(": ")[0]).Order(StringComparer.Ordinal)
        );
    }
}
