/*
 * Draws the card for a help request or a shared stall in a chat and answers the taps on its
 * button. Show picks a builder by the message type. The builder reads its data from the text
 * fields of the message, adds the nodes and settles on a button, a status line or neither. The
 * card holds the model and the expiry state it was last drawn with, and a timer event runs Show
 * again once that state no longer matches the clock. SizeOf tells the list how much room to keep
 * without building a card, so it must agree with what the builders draw.
 */
namespace Vantry.Game;

/// <summary>A card in a chat, with a request or an offer and the button for it.</summary>
internal sealed class ChatCard : UINode
{
    private const float c_Width = 520;
    private const float c_Height = 122;
    private const float c_NamesHeight = 30;
    private const float c_StallHeight = 232;

    private readonly ChatModel m_Model;
    /// <summary>
    /// The value of IsExpired at the last Show. The builders read this field and not the property,
    /// so one drawing can't mix two answers if the time runs out halfway.
    /// </summary>
    private bool m_IsOver;

    public ChatCard(ChatModel model)
        : base(nameof(ChatCard))
    {
        m_Model = model;
        Show();
        // The condition lets a tick through only when the expiry state has changed. Show stores
        // the new state, so the card is rebuilt once per change and not at each tick.
        Scope.Follow<GameTimerTickingEventArgs>(Show, _ => IsExpired != m_IsOver);
    }

    private static FunctionUnlockMgr Functions => FunctionUnlockMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    // Whether the time of the request or the offer has run out. A tree can be watered until midnight.
    private bool IsExpired =>
        m_Model.type switch
        {
            ClubMessageType.ItemHelp => !ChatCards.IsFresh(m_Model.message.Time, TimeUtility.GetClientEpochTimestamp()),
            ClubMessageType.WaterHelp => TimeUtility.IsNewDayFromOldTime(m_Model.message.Time),
            ClubMessageType.SocialTradeShare => TimeUtility.JudgeTime(ParseTime(m_Model.message.Message3))
                || !TimeUtility.JudgeTime(ParseTime(m_Model.message.Message4)),
            _ => false,
        };

    /// <summary>
    /// Depends on the type alone, since ChatModel measures its height once and keeps it even when
    /// the message is replaced. ItemHelp and WaterHelp give 122 + 30 = 152, where the last 30 hold
    /// the line of helpers.
    /// </summary>
    public static Vector2 SizeOf(ChatModel model) =>
        new(
            c_Width,
            model.type switch
            {
                ClubMessageType.SocialTradeShare => c_StallHeight,
                ClubMessageType.ItemHelp or ClubMessageType.WaterHelp => c_Height + c_NamesHeight,
                _ => c_Height,
            }
        );

    private void Show()
    {
        m_IsOver = IsExpired;
        // Show can run many times on the same node, so the old nodes must go first or the new ones
        // would be added beside them.
        DestroyChildren();
        switch (m_Model.type)
        {
            case ClubMessageType.ItemHelp:
                ShowItem(ChatCards.Read<ChatData_ItemHelp>(m_Model.message.Message2));
                break;
            case ClubMessageType.HomeOrderHelp:
                ShowOrder(ChatCards.Read<ChatData_HomeOrderHelp>(m_Model.message.Message2));
                break;
            case ClubMessageType.WaterHelp:
                ShowWater();
                break;
            case ClubMessageType.SocialTradeShare:
                ShowStall();
                break;
        }
    }

    /// <summary>
    /// Text that is not a number counts as time 0, so a malformed stall message is still judged and
    /// drawn instead of throwing.
    /// </summary>
    private static long ParseTime(string text) => long.TryParse(text, CultureInfo.InvariantCulture, out long time) ? time : 0;

    private static string OwnedCountText(int item, int needed) => $"{GameResourceMgr.GetResourceNum(item)}/{needed}";

    private Surface Ticket(SKColor color, string picture, string text) =>
        Add(
            new Surface("Ticket", SocialSurfaces.Ticket, 12) { Color = color }
                .FromTopLeft(0, 0, c_Width, c_Height)
                .With(Ui.Picture(picture, 84).FromTopLeft(19, 19, 84), Ui.Paragraph(text, Role.Note).FromTopLeft(142, 8, 360, 46))
        );

    private void ShowItem(ChatData_ItemHelp? card)
    {
        // Without readable data or a table row for the item the card stays empty, but SizeOf still
        // reserves its full height.
        if (card == null || Tables.DTHomeItemDef.GetOrDefault(card.itemId) is not { } row)
        {
            return;
        }

        var ticket = Ticket(Theme.Go, UIExtension.GetUIEntityAssetName(card.itemId), row.Name);
        // With 3 of 4 items the bar is filled to 0.75. Max keeps a quantity of 0 from dividing by
        // zero, and Clamp holds the bar at full for 5 of 4, while the caption shows the real
        // numbers.
        ticket.Add(
            new Bar(Theme.Go)
            {
                FillAmount = Math.Clamp((float)card.installedNum / Math.Max(1, card.quantity), 0, 1),
                Caption = $"{card.installedNum}/{card.quantity}",
            }.FromTopLeft(142, 70, 190, 30)
        );
        bool hasHelped = card.donation.Any(static each => each.donationUserId == UserDataManager.Instance.GetUserId());
        // The stored status can still be Open after the time has run out, so the clock overrides
        // it here. Any other status is kept as it is.
        int status = card.status == HelpStatus.Open && m_IsOver ? HelpStatus.Expired : card.status;
        // The button is for other players who have not helped yet. The player's own open request
        // gets neither a button nor a status, only the bar and the names.
        if (status == HelpStatus.Open && !hasHelped && !m_Model.IsMine)
        {
            bool isOpen = Functions.IsMeetUnlockCondition(GameFunctionType.OperateMap);
            AddButton(
                ticket,
                Texts.Get("UI/Chat/HelpOut"),
                isOpen ? Theme.Go : Theme.Off,
                isOpen ? () => ItemHelpOnClick(card, row) : OnClickMoudleLock
            );
            ticket.Add(Ui.Text(OwnedCountText(card.itemId, row.ApplyNum[0]), Role.Tiny, 1).FromTopLeft(350, 24, 148, 24));
        }
        else if (status != HelpStatus.Open || hasHelped)
        {
            // An open request comes here only if the player has helped, which is what the default
            // case reports. A finished request shows as done even to those who helped.
            AddStatus(
                ticket,
                Texts.Get(
                    status switch
                    {
                        HelpStatus.Expired => "UI/Chat/RunOut",
                        HelpStatus.Done => "Common/AllDone",
                        _ => "UI/Chat/YouHelped",
                    }
                )
            );
        }

        ShowHelpers(card.donation.Select(static each => each.donationNickName));
    }

    private void ShowHelpers(IEnumerable<string> names) =>
        Add(
            Ui.Text(Markup.Escape(string.Join(Texts.Get("Common/ListComma"), names)), Role.Tiny)
                .Named("Names")
                .FromTopLeft(10, c_Height + 4, c_Width - 20, 26)
        );

    private void ShowOrder(ChatData_HomeOrderHelp? card)
    {
        if (card == null || Tables.DTHomeItemDef.GetOrDefault(card.itemId) is not { } row)
        {
            return;
        }

        // IsExpired has no case for this type, so the status in the message alone decides whether
        // the order is open.
        bool isOpen = card.status == HelpStatus.Open;
        var ticket = Ticket(
            Theme.Calm,
            UIExtension.GetUIEntityAssetName(card.itemId),
            isOpen
                ? Texts.Get("UI/Guild/TalkShare/NeedHelp", Markup.Escape(m_Model.message.NickName), row.Name, card.quantity)
                : Texts.Get("UI/Guild/TalkShare/FinishHelp", row.Name, card.quantity)
        );
        if (!isOpen)
        {
            AddStatus(ticket, Texts.Get(card.status == HelpStatus.Done ? "Common/AllDone" : "UI/Chat/RunOut"));
        }
        else if (!m_Model.IsMine)
        {
            bool isMet = Functions.IsMeetUnlockCondition(GameFunctionType.OperateMap);
            ticket.Add(Ui.Text(OwnedCountText(card.itemId, card.quantity), Role.Soft).FromTopLeft(142, 74, 120, 30));
            AddButton(
                ticket,
                Texts.Get("UI/Friends/Visit"),
                isMet ? Theme.Go : Theme.Off,
                isMet ? () => Visit(MapType.Mock) : OnClickMoudleLock
            );
        }
    }

    private void ShowWater()
    {
        var ticket = Ticket(Theme.Sea, CurrencyType.HealPower.Picture, Texts.Get("UI/Chat/WaterHelp"));
        var card = ChatCards.Read<ChatData_WaterHelp>(m_Model.message.Message2);
        // Unreadable data gives an empty line of names here, and the rest of the card is still
        // drawn.
        ShowHelpers(card?.watered.Select(static each => each.wateredNickName) ?? []);
        // Others can water the tree until midnight, even if the request shows as done to the player who made it.
        if (m_IsOver || m_Model.IsMine && card?.status == HelpStatus.Done)
        {
            AddStatus(ticket, Texts.Get("Common/AllDone"));
        }
        else if (!m_Model.IsMine)
        {
            bool isMet = Functions.IsMeetUnlockCondition(GameFunctionType.FriendTree);
            AddButton(
                ticket,
                Texts.Get("UI/Friends/Visit"),
                isMet ? Theme.Go : Theme.Off,
                isMet ? () => Visit(MapType.Mock) : static () => TipsForm.ShowMessage(Texts.Get("UI/Chat/FriendFlowerUnlock"))
            );
        }
    }

    private void ShowStall()
    {
        var goods = ChatCards.Read<ChatData_SocialTradeShare_ItemData[]>(m_Model.message.Message2) ?? [];
        var card = Add(Ui.Card().FromTopLeft(0, 0, c_Width, c_StallHeight));
        // Four items start at 18, 142, 266 and 390. A fifth would start at 514 and cross the
        // card's edge at 520, so further goods are left out.
        for (int i = 0; i < Math.Min(4, goods.Length); i++)
        {
            var item = new SocialClubChatTradeItem();
            item.InitItem(goods[i].itemId, goods[i].price, goods[i].priceRate);
            card.Add(item.FromTopLeft(18 + i * 124, 10));
        }

        if (m_IsOver)
        {
            card.Add(
                Ui.Text(Texts.Get("UI/SocialTrade/HasLeft"), Role.Soft, 0.5f).Named("overTime").FromTopLeft(20, 178, c_Width - 40, 34)
            );
        }
        else if (!m_Model.IsMine)
        {
            card.Add(
                Ui.Button(Texts.Get("UI/Friends/Visit"), Theme.Go, () => Visit(MapType.Merge)).Named("visit").FromTopLeft(170, 172, 180, 50)
            );
        }
    }

    /// <summary>
    /// The colour is only a hint. A button in the off colour still takes taps, and callers then
    /// pass a handler that tells the player what is locked.
    /// </summary>
    private static void AddButton(UINode ticket, string text, SKColor color, Action clicked) =>
        ticket.Add(Ui.Button(text, color, clicked).Named("Help").FromTopLeft(352, 58, 150, 52));

    private static void AddStatus(UINode ticket, string text) =>
        ticket.Add(Ui.Text(text, Role.Soft, 1).Named("Over").FromTopLeft(340, 74, 160, 30));

    private static void OnClickMoudleLock() => TipsForm.ShowMessage(Texts.Get("UI/Chat/MobUnlock"));

    private void Visit(MapType map) => FriendManager.Instance.VisitFriendMap(m_Model.message.UserId, [], (int)map);

    private void ItemHelpOnClick(ChatData_ItemHelp card, DRHomeItemDef row)
    {
        // Counted again at the tap, because the number on the card dates from the last Show. If
        // ApplyNum[0] is 2 and the player has 1, only the tip appears and nothing is sent.
        if (GameResourceMgr.GetResourceNum(card.itemId) < row.ApplyNum[0])
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NotThatMany"));
            return;
        }

        var message = m_Model.message;
        ChatManager.Instance.C_CHAT_HELP_ITEM_LADING(message.Message, message.Time, m_Model.chatType, message.UserId);
    }
}
