using CommonMap;
using Home;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The Tinkers' School: studies and their bonuses.</summary>
public sealed class SchoolTest : PlayerTest
{
    private const int c_School = 600007;
    private const int c_Straight = 1101;
    private const int c_Shelves = 1201;
    private const int c_Cobs = 7101;
    private const int c_Corn = 701003;
    private House m_House;

    public SchoolTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Street.OpenArea(m_Player.Street, area.Id);
        }

        m_House = House.Find(m_Player, c_School)!.Value;
        m_House.Item.Location = ItemLocation.OnLand;
        m_House.Data.Level = m_House.Row.MaxLevel;
        foreach (
            int id in World.Tables.DTTechTree.DataList.SelectMany(static row => row.LvUpItem).Select(static item => item.ID).Distinct()
        )
        {
            m_Player.Give(id, 20000, new RESOURCE());
        }
    }

    [Fact]
    public void A_study_is_paid_once_takes_its_time_and_is_known_when_somebody_asks()
    {
        var row = World.Tables.DTTechTree[c_Straight];
        var study = Study(c_Straight).WaitUnlockTechTreeData;
        Assert.Equal((c_Straight, row.WaitTime), (study.TechTreeId, study.WaitTime));
        Assert.Equal(20000 - row.LvUpItem[0].Num, m_Player.CountOf(row.LvUpItem[0].ID));
        Assert.Throws<Refused>(() => Ask<S_HOME_BUILD_SET_ELF>(new C_HOME_BUILD_SET_ELF { BuildItemId = m_House.Item.ItemId }));
        Pass(row.WaitTime - 5);
        Assert.Throws<Refused>(() => Study(c_Straight));
        Assert.Equal(c_Straight, Describe().TechTreeInfo.WaitUnlockTechTreeData.TechTreeId);
        Pass(5);
        Assert.Null(Study(c_Straight).WaitUnlockTechTreeData);
        Assert.Equal(20000 - row.LvUpItem[0].Num, m_Player.CountOf(row.LvUpItem[0].ID));
        Assert.Equal(
            (c_Straight, null),
            (Assert.Single(Describe().TechTreeInfo.TechTreeList).TechTreeId, Describe().TechTreeInfo.WaitUnlockTechTreeData)
        );
    }

    [Fact]
    public void A_clever_elf_shortens_studies()
    {
        const int clever = 101701;
        m_Player.Give(clever, 1, new RESOURCE());
        Ask<S_HOME_BUILD_SET_ELF>(
            new C_HOME_BUILD_SET_ELF
            {
                BuildItemId = m_House.Item.ItemId,
                ElfId = m_Player.Data.Elfs.Last(static elf => elf.ConfigId == clever).ElfId,
            }
        );
        Assert.Equal(World.Tables.DTTechTree[c_Straight].WaitTime * 95 / 100, Study(c_Straight).WaitUnlockTechTreeData.WaitTime);
    }

    private static readonly Dictionary<string, (int Study, Action<SchoolTest> Prepare)> s_Refused = new()
    {
        ["a level that nobody teaches"] = (1199, static _ => { }),
        ["the second level before the first"] = (1102, static _ => { }),
        ["what is known already"] = (c_Shelves, static _ => { }),
        ["what builds on something else"] = (2101, static _ => { }),
        ["in a school that is too small"] = (2201, static test => test.m_House.Data.Level = 1),
        ["in a ruin"] = (c_Straight, static test => test.m_House.Item.Location = ItemLocation.ToBeRepaired),
        ["in a vegetable patch"] = (c_Straight, static test => test.m_House = House.Find(test.m_Player, HouseId.Patch)!.Value),
        ["without money"] = (c_Straight, static test => test.m_Player[CurrencyType.CopperCoin] = 299),
        ["while another book lies open"] = (c_Straight, static test => test.Study(2201)),
    };

    public static TheoryData<string> Refusals => [.. s_Refused.Keys];

    [Theory]
    [MemberData(nameof(Refusals))]
    public void Nobody_studies(string what)
    {
        var (study, prepare) = s_Refused[what];
        var data = m_Player.Get<SchoolData>();
        data.Levels[12] = 1;
        m_House.Data.Level = 2;
        prepare(this);
        Assert.Throws<Refused>(() => Study(study));
        Assert.DoesNotContain(11, data.Levels.Keys);
    }

    [Fact]
    public void What_was_learned_holds_everywhere()
    {
        var patch = House.Find(m_Player, HouseId.Patch)!.Value;
        patch.Data.Level = patch.Row.MaxLevel;
        S_HOME_BUILD_PRODUCT Make(int product) =>
            Ask<S_HOME_BUILD_PRODUCT>(new C_HOME_BUILD_PRODUCT { BuildItemId = patch.Item.ItemId, MakeConfigId = product });
        var carrot = Make(HomeItemId.Carrot).AddProductQueue;
        var corn = Make(c_Corn).AddProductQueue;
        int room = Describe().WarehouseInfo.WarehouseMax;
        // Batches that are already waiting become faster too.
        var sooner = Assert.Single(Learn(c_Straight).BuildProductData).ProductQueue;
        Assert.True(sooner[0].WaitTime < carrot.WaitTime && sooner[1].WaitTime < corn.WaitTime);
        Assert.Equal(sooner[0].RequestTime + sooner[0].WaitTime, sooner[1].RequestTime);
        Learn(c_Shelves);
        Learn(c_Shelves + 1);
        // The bonus of the second level includes that of the first.
        Assert.Equal(room + World.Tables.DTTechTree[c_Shelves + 1].Attr!.Num, Describe().WarehouseInfo.WarehouseMax);
        int comfort = Street.ComfortOf(m_Player);
        Learn(2201);
        Assert.Equal(comfort + World.Tables.DTTechTree[2201].Attr!.Num, Street.ComfortOf(m_Player));
        m_Player.Get<SchoolData>().Levels[61] = 1;
        Learn(c_Cobs);
        Assert.Equal(corn.ProductQuantity + 1, Make(c_Corn).AddProductQueue.ProductQuantity);
        // The last study of this row also gives a right.
        m_Player.Get<SchoolData>().Levels[72] = 1;
        Learn(7202);
        Assert.Equal(1, Rights.ValueOf(m_Player, RightsType.FreeRefreshMockStore));
    }

    private S_HOME_TECH_TREE_STUDY Learn(int techTreeId)
    {
        Study(techTreeId);
        Pass(World.Tables.DTTechTree[techTreeId].WaitTime);
        return Study(techTreeId);
    }

    private void Pass(int seconds) => m_Player.Get<SchoolData>().StartedAt -= seconds;

    private BUILD_INFO Describe() => Ask<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO()).BuildInfo;

    private S_HOME_TECH_TREE_STUDY Study(int techTreeId) =>
        Ask<S_HOME_TECH_TREE_STUDY>(new C_HOME_TECH_TREE_STUDY { BuildItemId = m_House.Item.ItemId, TechTreeId = techTreeId });
}
