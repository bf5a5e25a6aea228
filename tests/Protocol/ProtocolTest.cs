using CommonMap;
using Google.Protobuf;
using User;
using Vantry.Protocol;

namespace Vantry.Tests.Protocol;

public sealed class ProtocolTest
{
    // Peers check nothing, but a schema of another size is another schema.
    [Fact]
    public void SchemasHaveTheSizesThatPeersKnow() => Assert.Equal(
        [9059, 5002, 1371, 2378, 7439, 32061],
        new[]
        {
            CommonMapReflection.Descriptor, UserReflection.Descriptor, global::System.SystemReflection.Descriptor,
            Pack.PackReflection.Descriptor, Stage.StageReflection.Descriptor, GameExpand.GameExpandReflection.Descriptor
        }.Select(file => file.SerializedData.Length));

    public static TheoryData<IMessage, string> Examples => new()
    {
        { new ADV_LIST { Type = 1, Status = 0 }, "08011200" },
        { new ADV_LIST { Type = 1, Status = 1 }, "080112020801" },
        { new ADV_LIST { Type = 1 }, "0801" },
        { new ADV_LIST { Type = -1 }, "08FFFFFFFFFFFFFFFFFF01" },
        { new S_UPDATE_ELF_SHOW { ShowElfConfigIds = { 1, 300 } }, "0A0301AC02" },
        { new S_INIT_USER_INFO { GoldLimit = 5 }, "800105" },
        { new C_INIT_USER_INFO2(), "" },
    };

    [Theory]
    [MemberData(nameof(Examples))]
    public void MessagesKeepTheirWireForm(IMessage message, string hex)
    {
        Assert.Equal(hex, Convert.ToHexString(message.ToByteArray()));
        Assert.Equal(message, message.Descriptor.Parser.ParseFrom(Convert.FromHexString(hex)));
    }

    [Fact]
    public void IdsNameTheFileOfTheirMessages()
    {
        string[] files = ["base", "user", "merge", "mergeItem", "mergeElf", "system", "gameExpand", "home", "homeBuild", "activity", "pack", "club", "stage"];
        foreach (int id in MessageTypes.Ids)
        {
            foreach (var type in new[] { MessageTypes.RequestOf(id), MessageTypes.ReplyOf(id) }.OfType<Type>())
            {
                // The one push that opens fog bought with money travels among the packs.
                string file = id == ProtoDef.MERGE_UNLOCK_FOG_Push ? "merge" : files[(id - 10_000_000) / 10_000];
                Assert.Equal(file, MessageTypes.Parse(type, []).Descriptor.File.Package);
            }
        }
        Assert.Equal(ProtoDef.MAP_MERGE_ITEM, MessageTypes.IdOf<Merge.C_MAP_MERGE_ITEM>());
        Assert.Equal(0, MessageTypes.IdOf<COORD>());
    }
}
