/*
 * Fills a card with the icon, name, description and channels of one currency row.
 * OnInitProduceItem has to come before ShowUI, which measures the content to size the card. HideUI
 * only makes the whole node inactive and keeps the content, while OnHide removes the content and
 * restarts the scope of the icon.
 */
namespace Vantry.Game;

/// <summary>Explains an attribute below the top bar, such as power or comfort, and shows where the player gets more of it.</summary>
public sealed class ItemAccessContent : Button
{
    private const float c_Width = 470;
    private const float c_Margin = 18;
    private const float c_RowHeight = 62;
    private const int c_MaxChannels = 4;

    private readonly Surface m_Card = Ui.Card();
    private readonly LinearBox m_Content = Ui.Column();
    private readonly Scope m_WhileFilled = new(nameof(ItemAccessContent));

    public ItemAccessContent()
        : base(nameof(ItemAccessContent))
    {
        // A tap outside the card closes it.
        this.Stretched().OnEscape();
        Clicked += HideUI;
        Add(m_Card);
        // The card takes presses itself, so that a tap on it doesn't count as a tap on the button
        // around it, which hides everything.
        m_Card.IsPressTarget = true;
        m_Card.Add(m_Content.Stretched(c_Margin, c_Margin, c_Margin, c_Margin));
        HideUI();
    }

    public void OnInitProduceItem(DRItemCurrencyDef row)
    {
        // Clears the previous row first; otherwise its content would stay above the new one.
        OnHide();
        m_Content.Add(Ui.Row(Ui.Box(48, 48).As(out var icon), Ui.Text(row.Name, Role.Heading)));
        m_Content.Add(Ui.Paragraph(row.Desc, Role.Note));
        m_WhileFilled.OpenUIEntity(row.ID, new UIEntityItemParam { configID = row.ID, parent = icon });
        foreach (var channel in row.GetChannel_Ref.OfType<DRChannelList>().Take(c_MaxChannels))
        {
            var slot = m_Content.Add(new Button("BtnChannel").Sized(0, c_RowHeight));
            // A channel without a JumpInterface is only told of, with no arrow and no click. On a
            // friend's map this holds for all channels.
            bool leadsOn = channel.JumpInterface.Count > 0 && !MapMgr.Instance.isFriendMap;
            slot.Add(
                Ui.CardRow(
                        c_RowHeight,
                        new Image(Sprites.Find("MainUI/" + channel.ChannelIcon)).Sized(44),
                        Ui.Text(channel.Name).Flexible(),
                        new Surface("Arrow", Surfaces.Arrow, 4).Sized(40, 40).Hidden(!leadsOn)
                    )
                    .Stretched()
            );
            if (leadsOn)
            {
                slot.Clicked += () =>
                {
                    HideUI();
                    ChannelListManager.Instance.JumpUIForm(channel.ID, 0, 0);
                };
            }
        }
    }

    public void OnHide()
    {
        m_WhileFilled.Restart();
        m_Content.DestroyChildren();
    }

    public void ShowUI()
    {
        // The text wraps at the inner width of 470 - 2 * 18 = 434, so the height is measured for
        // that width, and the margins are added again.
        m_Card.Sized(c_Width, m_Content.Measure(c_Width - 2 * c_Margin).Y + 2 * c_Margin).AtAnchor(0, 1, 138, -122);
        // A card without content stays hidden.
        ActiveSelf = m_Content.ChildCount > 0;
    }

    public void HideUI() => ActiveSelf = false;
}
