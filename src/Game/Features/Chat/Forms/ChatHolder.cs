/*
 * Lays out one chat message in a node that can be filled again with another message.
 * UpdateFromModel clears the node and builds it from the top down: time, then either a centred
 * notice or a head, a name row and a body, which is a card, a sticker or a bubble. Measure
 * computes the height of the same layout without building it, and ChatModel stores the result, so
 * the two must be changed together. The click handlers read the current model, so UpdateFromModel
 * has to run before they can work. A long press on another player's bubble opens a small menu that
 * a timer closes.
 */
using Club;

namespace Vantry.Game;

/// <summary>A message in a chat: text, a sticker or a card. The player's own messages are on the right.</summary>
internal sealed class ChatHolder : UINode
{
    private const float c_Width = 682;
    private const float c_HeadSize = 76;
    private const float c_HeadColumnWidth = 92;
    private const float c_NameHeight = 32;
    private const float c_TimestampHeight = 36;
    private const float c_MaxTextWidth = 400;
    private const float c_StickerSize = 112;
    private const float c_BottomMargin = 14;
    private const float c_TipsSeconds = 3;

    private ChatModel _model = null!;
    private UINode? reportTips;
    /// <summary>
    /// The running delay that closes the report menu. It is ended before a new menu opens or the
    /// node is filled again, since an old delay would otherwise close a later menu too early.
    /// </summary>
    private Owned? m_Hiding;

    public ChatHolder()
        : base(nameof(ChatHolder)) { }

    /// <summary>
    /// Repeats the steps of UpdateFromModel as a sum. An ItemHelp card in the club chat with a time
    /// gives 36 + 14 + 152 + 32 = 234. In a friend chat a sticker without a time gives 14 + 112 + 8
    /// = 134, since a gap of 8 replaces the name row.
    /// </summary>
    public static float Measure(ChatModel model) =>
        (model.showTimestamp ? c_TimestampHeight : 0)
        + c_BottomMargin
        + (HasSpeaker(model) ? SizeOf(model).Y + (HasName(model) ? c_NameHeight : 8) : NoticeOf(model).Measure(c_Width).Y);

    public void UpdateFromModel(ChatModel model)
    {
        _model = model;
        m_Hiding?.End();
        // The menu is a child of the old bubble and goes with it in DestroyChildren. A reference
        // left here would make the next long press close a menu that is gone instead of opening
        // one.
        reportTips = null;
        DestroyChildren();
        float top = 0;
        if (model.showTimestamp)
        {
            Add(
                Ui.Text(TimeUtility.FormatTimestamp(model.message.Time, needToday: true), Role.Tiny, 0.5f)
                    .Named("timeStampTxt")
                    .FromTopLeft(0, 4, c_Width, 26)
            );
            top = c_TimestampHeight;
        }

        if (!HasSpeaker(model))
        {
            var notice = NoticeOf(model);
            Add(notice.FromTopLeft(0, top, c_Width, notice.Measure(c_Width).Y));
            return;
        }

        bool isMine = model.IsMine;
        // A friend's messages in a private chat have no head, so the body moves out to 14 from the
        // left edge. The player's own messages keep their head there.
        bool isAlone = !isMine && model.chatType == ChatType.Friend;
        if (!isAlone)
        {
            AddHead(model, top + 6);
        }

        if (HasName(model))
        {
            // The row is 590 wide in both cases. The player's own row starts at 0 and is aligned
            // to its end, so it stops where the column of the head begins.
            Add(NameOf(model).FromTopLeft(isMine ? 0 : c_HeadColumnWidth, top, c_Width - c_HeadColumnWidth, c_NameHeight - 4));
            top += c_NameHeight;
        }
        else
        {
            top += 8;
        }

        var size = SizeOf(model);
        float side = isAlone ? 14 : c_HeadColumnWidth;
        // The player's own body is placed from the right edge. A card 520 wide starts at 682 - 92
        // - 520 = 70, and a card from someone else in the club starts at 92.
        Add(BodyOf(model).Named("Said").FromTopLeft(isMine ? c_Width - side - size.X : side, top, size.X, size.Y));
    }

    private void AddHead(ChatModel model, float top)
    {
        var message = model.message;
        var player = UserDataManager.Instance;
        var head = new PlayerHead(c_HeadSize);
        head.OnClicked(OpenInfoPanel).Named(model.IsMine ? "rightHead" : "leftHead");
        Add(head.FromTopLeft(model.IsMine ? c_Width - c_HeadSize : 0, top, c_HeadSize));
        if (model.IsMine)
        {
            // The player's own head comes from the current user data and not from the message, so
            // old messages show the present head and frame.
            head.Show(player.GetHeadId(), player.GetHeadFrameId());
        }
        else
        {
            head.Show(message.HeadId, message.HeadFrameId);
        }

        if (!HasName(model))
        {
            // In this chat there is no line above the message for the badge.
            head.Add(new VipBadge(28).Show(player.UserPrivilegeVipLevel).AtAnchor(0, 0, -8));
        }
    }

    private static string TitleOf(int position) =>
        Texts.Get(
            "UI/Guild/Position/"
                + (
                    position switch
                    {
                        ClubRules.President => "President",
                        ClubRules.VicePresident => "VicePresident",
                        _ => "Member",
                    }
                )
        );

    // In a private chat the friend's name stands above the conversation.
    private static bool HasName(ChatModel model) => model.chatType != ChatType.Friend;

    /// <summary>
    /// The range relies on the order of the enum. Each type between Notice and ClubInvide gets a
    /// head and a body, and the types outside it, except Normal, are drawn as a notice.
    /// </summary>
    private static bool HasSpeaker(ChatModel model) =>
        model.type is ClubMessageType.Normal or >= ClubMessageType.Notice and <= ClubMessageType.ClubInvide;

    // The player's own messages have no name, but the same badges that other players see.
    private static LinearBox NameOf(ChatModel model)
    {
        var message = model.message;
        var player = UserDataManager.Instance;
        var row = Ui.Row();
        if (model.IsMine)
        {
            row.MainAlign = Align.End;
        }
        else
        {
            row.Add(Ui.Text(Markup.Escape(message.NickName), Role.Tiny));
        }

        // Only positions above a plain member get a badge, and only in the club chat, where the
        // position has a meaning.
        if (message.Position > ClubRules.Member && model.chatType == ChatType.Club)
        {
            row.Add(new Badge(TitleOf(message.Position), Theme.Buy).Sized(96, 28));
        }

        return row.With(
            new TitleSlot(26).Show(model.IsMine ? player.GetEpithetId() : message.EpithetId),
            new VipBadge(28).Show(model.IsMine ? player.UserPrivilegeVipLevel : message.VipLevel)
        );
    }

    private static Text WordsOf(ChatModel model)
    {
        // The text is typed by players, so it is escaped before it joins the markup of the
        // announcement prefix or stands alone. SizeOf and BodyOf both take their text from here,
        // which keeps the measured and the drawn words the same.
        string words = model.message.Message;
        string shown = model.type switch
        {
            ClubMessageType.Notice => Texts.Get("UI/Guild/Diary/Announcement") + Markup.Escape(words),
            // If the club of an invitation no longer exists, only the text that the player has written is shown.
            ClubMessageType.ClubInvide when model.message.Message2 != "0" => ChatView.ShowInvitation(words),
            _ => Markup.Escape(words),
        };
        return Ui.Paragraph(shown, Role.Note);
    }

    /// <summary>
    /// Takes the same branches in the same order as BodyOf. A new kind of body needs a case in
    /// both, or it would be drawn in a box of the wrong size.
    /// </summary>
    private static Vector2 SizeOf(ChatModel model)
    {
        if (model.type is not (ClubMessageType.Normal or ClubMessageType.Notice or ClubMessageType.ClubInvide))
        {
            return ChatCard.SizeOf(model);
        }

        if (ChatRules.IsSticker(model.message.Message))
        {
            return new Vector2(c_StickerSize);
        }

        bool isInvitation = model.type == ClubMessageType.ClubInvide;
        // The added numbers cover the insets that BodyOf uses. The sides need 22 + 20 = 42 of the
        // 44, plain text needs 12 + 12 = 24 of the 28, and an invitation needs 68 + 12 = 80 of the
        // 84.
        var size = WordsOf(model).Measure(c_MaxTextWidth) + new Vector2(44, isInvitation ? 84 : 28);
        // A short invitation is widened to 260 so that its button, which is 180 wide, fits inside
        // the bubble.
        return isInvitation ? size with { X = MathF.Max(size.X, 260) } : size;
    }

    private UINode BodyOf(ChatModel model)
    {
        if (model.type is not (ClubMessageType.Normal or ClubMessageType.Notice or ClubMessageType.ClubInvide))
        {
            return new ChatCard(model);
        }

        if (ChatRules.IsSticker(model.message.Message))
        {
            return Ui.Picture(UIExtension.GetUIEntityAssetName(ChatManager.ParseSpriteNumberAlt(model.message.Message)), c_StickerSize);
        }

        bool isInvitation = model.type == ClubMessageType.ClubInvide;
        // The inset of 68 in an invitation keeps the words clear of the button, which is 50 high
        // and stands 12 from the edge, so it takes up 62.
        var bubble = new Button().With(
            new Surface("Say", SocialSurfaces.Say, 20) { Variant = model.IsMine ? 1 : 0 }.Stretched(),
            WordsOf(model).Stretched(22, isInvitation ? 68 : 12, 20, 12)
        );
        if (isInvitation)
        {
            bubble.Add(
                Ui.Button(Texts.Get("Common/Btn/HaveALook"), Theme.Go, ClubInvideOnClick)
                    .Named("clubInvide")
                    .Sized(180, 50)
                    .AtAnchor(0.5f, 0, 0, 12)
            );
        }

        if (!model.IsMine)
        {
            // Attached to bubbles only, so stickers and cards have no report menu. The bubble is
            // passed on because the menu becomes its child.
            bubble.Attach(new CommonButton()).onLongPressBegin += () => ReportOnClick(bubble);
        }

        return bubble;
    }

    // Automatic messages in the club's chat.
    private static Text NoticeOf(ChatModel model)
    {
        const string grey = "<color=#947F72>{0}</color>";
        const string diary = "UI/Guild/Diary/";
        static string Name(string name) => string.Format(CultureInfo.InvariantCulture, grey, Markup.Escape(name));
        var message = model.message;
        // Only PositionChange uses this number. Text that can't be parsed gives 0 and does not
        // throw, so the other notices may leave the field empty.
        _ = int.TryParse(message.Message3, CultureInfo.InvariantCulture, out int position);
        // A type without a case gives an empty text, which still takes its place in the list.
        return Ui.Paragraph(
            model.type switch
            {
                ClubMessageType.JoinClub => Texts.Get(diary + "Enter", Name(message.Message)),
                ClubMessageType.OutClub => Texts.Get(diary + "Exit", Name(message.Message)),
                ClubMessageType.RemoveMember => Texts.Get(diary + "Kick", Name(message.Message), Name(message.Message2)),
                ClubMessageType.PositionChange => Texts.Get(
                    diary + "Appoint",
                    Name(message.Message),
                    Name(message.Message2),
                    Name(TitleOf(position))
                ),
                ClubMessageType.ClubNameChange => Texts.Get(diary + "ChangeName", Name(message.Message), Name(message.Message2)),
                ClubMessageType.ClubLevelUp => Texts.Get(
                    diary + "LevelUp",
                    Name(SocialClubMgr.Instance.SelfClubInfo?.Name ?? ""),
                    Name(message.Message)
                ),
                _ => "",
            },
            Role.Tiny,
            0.5f
        );
    }

    /// <summary>
    /// The text goes along only for messages that consist of text. For a card null is passed,
    /// because its fields hold data and not words.
    /// </summary>
    private void OpenInfoPanel() =>
        FriendManager.Instance.ShowCard(
            _model.message.UserId,
            _model.type is ClubMessageType.Normal or ClubMessageType.Notice or ClubMessageType.ClubInvide ? _model.message.Message : null
        );

    /// <summary>
    /// Text that is not a number gives 0 and is treated like the "0" of a club that no longer
    /// exists. The lock is checked first, so a player without the club function sees that tip even
    /// for such an invitation.
    /// </summary>
    private void ClubInvideOnClick()
    {
        _ = int.TryParse(_model.message.Message2, CultureInfo.InvariantCulture, out int club);
        if (!FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.SocialClub))
        {
            TipsForm.ShowMessage(Texts.Get("UI/Chat/ClubUnlock"));
        }
        else if (club <= 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/TimeOutRecruit"));
        }
        else
        {
            // The form needs both the detail and the list entry of the club, so the single reply
            // is copied into two messages. The callback is static and uses only the reply, so it
            // does not depend on this node still showing the same message.
            SocialClubMgr.Instance.C_CLUB_PROFILE_DETAIL_INFO(
                club,
                static reply =>
                    GameEntry.UI.OpenUIForm(
                        UIFormId.SocialClubInfoForm,
                        new SocialClubInfoFormParam(
                            new CLUB_DETAIL_INFO
                            {
                                ClubId = reply.ClubId,
                                BadgeId = reply.BadgeId,
                                Name = reply.Name,
                                Level = reply.Level,
                                UserList = { reply.UserList },
                                TagId = reply.TagId,
                                Popularity = reply.Popularity,
                                UserCount = reply.UserCount,
                                Announcement = reply.Announcement,
                                Status = reply.Status,
                            },
                            new CLUB_LIST_PROFILE_INFO
                            {
                                ClubId = reply.ClubId,
                                BadgeId = reply.BadgeId,
                                Name = reply.Name,
                                Level = reply.Level,
                                PresidentName = reply.PresidentName,
                                TagId = reply.TagId,
                                Popularity = reply.Popularity,
                                UserCount = reply.UserCount,
                                Status = reply.Status,
                                AdminIsOnline = reply.AdminIsOnline,
                                ApplyType = reply.ApplyType,
                            }
                        )
                    )
            );
        }
    }

    // After a long press, other players' messages can be reported or copied.
    private void ReportOnClick(UINode bubble)
    {
        // Ended first in both cases, whether this press closes the open menu or opens a new one.
        m_Hiding?.End();
        if (reportTips != null)
        {
            HideTips();
            return;
        }

        // An invitation can be reported but not copied.
        bool hasCopy = _model.type != ClubMessageType.ClubInvide;
        var row = Ui.Row(Ui.Button(Texts.Get("UI/Report/Title"), Theme.Stop, ReportBtnOnClick).Named("report").Sized(130, 50));
        if (hasCopy)
        {
            row.Add(Ui.Button(Texts.Get("Common/Btn/Copy"), Theme.Calm, CopyOnClick).Named("copy").Sized(130, 50));
        }

        // The box fits its buttons. Two of 130 with insets of 12 on both sides take 284 and leave
        // 12 between them in 296, and a single one takes exactly 154. The height is 50 + 10 + 10 =
        // 70.
        reportTips = bubble.Add(
            Ui.Box(hasCopy ? 296 : 154, 70, Ui.Card(true).Stretched(), row.Stretched(12, 10, 12, 10)).AtAnchor(0, 0.5f, 10)
        );
        m_Hiding = Scope.Delay(c_TipsSeconds, HideTips);
    }

    /// <summary>
    /// Reached from the delay, from both buttons and from a second long press, so it has to accept
    /// that no menu is open.
    /// </summary>
    private void HideTips()
    {
        reportTips?.Destroy();
        reportTips = null;
    }

    private void ReportBtnOnClick()
    {
        var message = _model.message;
        GameEntry.UI.OpenUIForm(UIFormId.ReportForm, new ReportFormParam(message.UserId, message.NickName, message.Message));
        HideTips();
    }

    private void CopyOnClick()
    {
        // Copies the text as it is in the message, without the escaping or the announcement prefix
        // that WordsOf adds for display.
        CommonUtility.SetClipboardData(_model.message.Message, static () => TipsForm.ShowMessage(Texts.Get("Tips/Copied")));
        HideTips();
    }
}
