/*
 * Pins the protobuf wire form of messages and the tables that tie message ids to types. The first
 * test runs once for each example, encoding and decoding it. The other two go through all of
 * MessageTypes.Ids and compare what stands out with short lists of known exceptions, so a newly
 * listed message is checked without a new test.
 */
using CommonMap;
using Google.Protobuf;
using User;
using Vantry.Protocol;

namespace Vantry.Tests.Protocol;

public sealed class ProtocolTest
{
    /// <summary>
    /// The hex holds a tag (field number times 8 plus wire type), then the value. Status is a
    /// wrapped number: 0 still writes an empty message (1200), while an unset one writes nothing.
    /// -1 is extended to 64 bits and takes ten bytes. Repeated numbers are packed behind one
    /// length, so 1 and 300 become 03 01 AC02. Tag 8001 is 128, so GoldLimit is field 16.
    /// </summary>
    public static TheoryData<IMessage, string> Examples =>
        new()
        {
            {
                new ADV_LIST { Type = 1, Status = 0 },
                "08011200"
            },
            {
                new ADV_LIST { Type = 1, Status = 1 },
                "080112020801"
            },
            {
                new ADV_LIST { Type = 1 },
                "0801"
            },
            {
                new ADV_LIST { Type = -1 },
                "08FFFFFFFFFFFFFFFFFF01"
            },
            {
                new S_UPDATE_ELF_SHOW { ShowElfConfigIds = { 1, 300 } },
                "0A0301AC02"
            },
            {
                new S_INIT_USER_INFO { GoldLimit = 5 },
                "800105"
            },
            { new C_INIT_USER_INFO2(), "" },
            {
                new COORD { X = 0 },
                "0A00"
            },
            {
                new RESOURCE { AddLanternId = { 1, 300 } },
                "EA010301AC02"
            },
        };

    [Theory]
    [MemberData(nameof(Examples))]
    public void MessagesKeepTheirWireForm(IMessage message, string hex)
    {
        Assert.Equal(hex, Convert.ToHexString(message.ToByteArray()));
        Assert.Equal(message, message.Descriptor.Parser.ParseFrom(Convert.FromHexString(hex)));
    }

    [Fact]
    public void IdsAndTypesAgree()
    {
        // Ids without a reply type. Keep them in ascending order, as the ids found are sorted
        // before the two sequences are compared.
        int[] unused =
        [
            ProtoDef.V1_USER_TEST1,
            ProtoDef.HOME_ITEM_FLIP,
            ProtoDef.HOME_BOOK_HANDBOOK_LEVEL_UP,
            ProtoDef.CLUB_CHAT_HELP,
            ProtoDef.CLUB_CHAT_HELP_MESSAGE_PUSH,
            ProtoDef.CLUB_CHAT_HELP_ITEM_LADING,
            ProtoDef.CLUB_SHARE_ACTIVITY_SOCIAL_MERCHANT,
            ProtoDef.OnOpenSocket,
        ];
        Assert.Equal(unused, MessageTypes.Ids.Where(id => MessageTypes.ReplyOf(id) == null).Order());
        // An id without a request type is compared with itself and passes.
        Assert.All(MessageTypes.Ids, id => Assert.Equal(MessageTypes.RequestOf(id) is { } request ? MessageTypes.IdOf(request) : id, id));

        Assert.Equal(typeof(Pack.S_COMMON_PACK), MessageTypes.ReplyOf(ProtoDef.COMMON_PACK));
        Assert.Equal(typeof(Merge.S_MERGE_UNLOCK_FOG), MessageTypes.ReplyOf(ProtoDef.MERGE_UNLOCK_FOG_Push));
        Assert.Null(MessageTypes.RequestOf(ProtoDef.MERGE_UNLOCK_FOG_Push));
        // The push and the plain id share one reply type, so the way back from type to id has to
        // pick one of them.
        Assert.Equal(ProtoDef.MERGE_UNLOCK_FOG, MessageTypes.IdOf<Merge.S_MERGE_UNLOCK_FOG>());
        Assert.Equal(0, MessageTypes.IdOf<COORD>());
        Assert.Null(MessageTypes.ReplyOf(-1));
    }

    // The client applies the gains of each reply by itself, and knows them by the name of their field.
    [Fact]
    public void GainsOfRepliesHaveOneName()
    {
        string[] handledByHand =
        [
            "S_ACTIVITY_ORDER_SUBMIT.expendResource",
            "S_HOME_GET_PRODUCT.weekNormalActivityResource",
            "S_HOME_KITCHEN_COOKBOOK.weekNormalActivityResource",
            "S_USER_TRAVEL_END.resource2",
        ];
        // Distinct is needed because ids can share a reply type. Only the direct fields of a reply
        // are examined, not those of nested messages.
        var gains = MessageTypes
            .Ids.Select(MessageTypes.ReplyOf)
            .OfType<Type>()
            .Distinct()
            .Select(static type => ((IMessage)Activator.CreateInstance(type)!).Descriptor)
            .SelectMany(static reply => reply.Fields.InDeclarationOrder())
            .Where(static field =>
                field.FieldType == Google.Protobuf.Reflection.FieldType.Message && field.MessageType == RESOURCE.Descriptor
            );
        Assert.Equal(
            handledByHand,
            gains
                .Where(static field => field.Name != "resource")
                .Select(static field => $"{field.ContainingType.Name}.{field.Name}")
                .Order()
        );
    }
}
