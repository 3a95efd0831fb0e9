<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="de_DE" sourcelanguage="en">
<context>
    <name>AIFailure</name>
    <message>
        <source>This recognition server has no AI service. To use AI, enter an account of a server that has one under Settings &gt; Edit Configuration &gt; Tarvik.</source>
        <translation>Dieser Erkennungsserver hat keinen KI-Dienst. Um KI zu nutzen, geben Sie unter Einstellungen &gt; Konfiguration bearbeiten &gt; Tarvik das Konto eines Servers ein, der einen hat.</translation>
    </message>
    <message>
        <source>Your account may not use the AI service. Ask for the right to it, or enter another account under Settings &gt; Edit Configuration &gt; Tarvik.</source>
        <translation>Ihr Konto darf den KI-Dienst nicht nutzen. Lassen Sie es dafür freischalten, oder geben Sie unter Einstellungen &gt; Konfiguration bearbeiten &gt; Tarvik ein anderes Konto ein.</translation>
    </message>
    <message>
        <source>The AI service can't be reached. Check the network connection and try again.</source>
        <translation>Der KI-Dienst ist nicht erreichbar. Prüfen Sie die Netzwerkverbindung, und versuchen Sie es erneut.</translation>
    </message>
    <message>
        <source>The AI service gave an answer that can't be used. Try again, perhaps in other words.</source>
        <translation>Die Antwort des KI-Dienstes ist unbrauchbar. Versuchen Sie es noch einmal, vielleicht mit anderen Worten.</translation>
    </message>
    <message>
        <source>The AI service is too busy or out of order. Try again later.</source>
        <translation>Der KI-Dienst ist überlastet oder gestört. Versuchen Sie es später noch einmal.</translation>
    </message>
</context>
<context>
    <name>ActionBlockWidget</name>
    <message>
        <source>(loading…)</source>
        <translation>(wird geladen…)</translation>
    </message>
    <message>
        <source>+ NEW</source>
        <translation>+ NEU</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>ELSE</source>
        <translation>SONST</translation>
    </message>
    <message>
        <source>Edit…</source>
        <translation>Bearbeiten…</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Ausführen</translation>
    </message>
    <message>
        <source>Run and continue</source>
        <translation>Ausführen und fortsetzen</translation>
    </message>
    <message>
        <source>Run to end of block</source>
        <translation>Bis zum Ende des Blocks ausführen</translation>
    </message>
    <message>
        <source>TRUE</source>
        <translation>WAHR</translation>
    </message>
    <message>
        <source>~ EDIT</source>
        <translation>~ GEÄNDERT</translation>
    </message>
    <message>
        <source>− DEL</source>
        <translation>− GELÖSCHT</translation>
    </message>
</context>
<context>
    <name>ActionDescriptionsPanel</name>
    <message>
        <source>Inspector</source>
        <translation>Inspektor</translation>
    </message>
    <message>
        <source>↻ Sync</source>
        <translation>↻ Abgleichen</translation>
    </message>
    <message>
        <source>Description</source>
        <translation>Beschreibung</translation>
    </message>
    <message>
        <source>Describe the goal of this action…</source>
        <translation>Beschreiben Sie das Ziel dieser Aktion…</translation>
    </message>
    <message>
        <source>Detail</source>
        <translation>Einzelheiten</translation>
    </message>
    <message>
        <source>Waiting for technical parameters…</source>
        <translation>Warten auf technische Parameter…</translation>
    </message>
</context>
<context>
    <name>BlockEditor</name>
    <message>
        <source>Type an instruction to let AI create your first action</source>
        <translation>Geben Sie eine Anweisung ein, damit die KI Ihre erste Aktion erstellt</translation>
    </message>
</context>
<context>
    <name>ExecuteSQLAction</name>
    <message>
        <source>All required fields must be filled in: username, server, port and database.</source>
        <translation>Alle Pflichtfelder müssen ausgefüllt sein: Benutzername, Server, Port und Datenbank.</translation>
    </message>
    <message>
        <source>No SQL driver is available! Please ensure a driver is installed.</source>
        <translation>Kein SQL-Treiber verfügbar! Bitte installieren Sie einen Treiber.</translation>
    </message>
    <message>
        <source>The variable name field must be filled in!</source>
        <translation>Der Variablenname muss ausgefüllt sein!</translation>
    </message>
</context>
<context>
    <name>Failure</name>
    <message>
        <source>the file {1} has another encoding than {0}. Turn on "Show additional settings", and type under "Encoding" the one in which it was saved. Spreadsheets on Windows mostly take cp1252</source>
        <translation>die Datei {1} hat eine andere Kodierung als {0}. Schalten Sie „Zusätzliche Einstellungen anzeigen“ ein, und tippen Sie unter „Zeichenkodierung“ die, in der sie gespeichert wurde. Tabellenprogramme unter Windows nehmen meist cp1252</translation>
    </message>
    <message>
        <source>{} is a workbook, and no CSV file. Save it as CSV in your spreadsheet program</source>
        <translation>{} ist eine Arbeitsmappe und keine CSV-Datei. Speichern Sie sie in Ihrem Tabellenprogramm als CSV</translation>
    </message>
    <message>
        <source>text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>button</source>
        <translation>Schaltfläche</translation>
    </message>
    <message>
        <source>icon</source>
        <translation>Symbol</translation>
    </message>
    <message>
        <source>text area</source>
        <translation>Textbereich</translation>
    </message>
    <message>
        <source>input field</source>
        <translation>Eingabefeld</translation>
    </message>
    <message>
        <source>check box</source>
        <translation>Kontrollkästchen</translation>
    </message>
    <message>
        <source>radio button</source>
        <translation>Optionsfeld</translation>
    </message>
    <message>
        <source>switch</source>
        <translation>Schalter</translation>
    </message>
    <message>
        <source>number</source>
        <translation>Zahl</translation>
    </message>
    <message>
        <source>picture</source>
        <translation>Bild</translation>
    </message>
    <message>
        <source>area</source>
        <translation>Bereich</translation>
    </message>
    <message>
        <source>{kind} '{text}'</source>
        <translation>{kind} „{text}“</translation>
    </message>
    <message>
        <source>{element} with the index {index}</source>
        <translation>{element} mit dem Index {index}</translation>
    </message>
    <message>
        <source>no {element} on the screen after {seconds} s</source>
        <translation>{element} ist nach {seconds} s nicht auf dem Bildschirm</translation>
    </message>
    <message>
        <source>no {element} on the screen</source>
        <translation>{element} ist nicht auf dem Bildschirm</translation>
    </message>
    <message>
        <source>{element} is still on the screen after {seconds} s</source>
        <translation>{element} ist nach {seconds} s noch auf dem Bildschirm</translation>
    </message>
    <message>
        <source>{element} is still on the screen</source>
        <translation>{element} ist noch auf dem Bildschirm</translation>
    </message>
    <message>
        <source>no {element}, although the robot has scrolled to the end</source>
        <translation>{element} fehlt, obwohl der Roboter bis zum Ende geblättert hat</translation>
    </message>
    <message>
        <source>{count} elements on the screen fit {element}. Say which one is meant: by "Element index", or by what it stands beside.</source>
        <translation>{count} Elemente auf dem Bildschirm passen zu {element}. Sagen Sie, welches gemeint ist: durch den „Elementindex“ oder durch das, was daneben steht.</translation>
    </message>
    <message>
        <source>the working area is not on the screen</source>
        <translation>der Arbeitsbereich ist nicht auf dem Bildschirm</translation>
    </message>
    <message>
        <source>what the robot looks for keeps moving on the screen</source>
        <translation>was der Roboter sucht, bewegt sich auf dem Bildschirm ständig</translation>
    </message>
    <message>
        <source>there is no file {}</source>
        <translation>es gibt keine Datei {}</translation>
    </message>
    <message>
        <source>the file {} can't be used: another program holds it, or you have no right to it</source>
        <translation>die Datei {} kann nicht benutzt werden: ein anderes Programm hält sie offen, oder Ihnen fehlt das Recht dazu</translation>
    </message>
    <message>
        <source>{} is a folder, and no file</source>
        <translation>{} ist ein Ordner und keine Datei</translation>
    </message>
    <message>
        <source>the disk is full</source>
        <translation>der Datenträger ist voll</translation>
    </message>
    <message>
        <source>there is no variable {}</source>
        <translation>es gibt keine Variable {}</translation>
    </message>
    <message>
        <source>there is no column or entry {}</source>
        <translation>es gibt keine Spalte und keinen Eintrag {}</translation>
    </message>
    <message>
        <source>{} is no whole number</source>
        <translation>{} ist keine ganze Zahl</translation>
    </message>
    <message>
        <source>{} is no number</source>
        <translation>{} ist keine Zahl</translation>
    </message>
    <message>
        <source>the field made '{0}' of '{1}'. Type {2} instead</source>
        <translation>das Feld hat aus „{1}“ „{0}“ gemacht. Geben Sie stattdessen {2} ein</translation>
    </message>
    <message>
        <source>'{0}' can be read in two ways. Type {1} or {2} instead</source>
        <translation>„{0}“ kann zweierlei bedeuten. Geben Sie stattdessen {1} oder {2} ein</translation>
    </message>
    <message>
        <source>the field takes numbers, and '{}' is none</source>
        <translation>das Feld nimmt nur Zahlen, und „{}“ ist keine</translation>
    </message>
    <message>
        <source>the field made '{0}' of '{1}'</source>
        <translation>das Feld hat aus „{1}“ „{0}“ gemacht</translation>
    </message>
    <message>
        <source>the field holds at most {0} characters, so '{1}' is left of '{2}'</source>
        <translation>das Feld fasst höchstens {0} Zeichen, so dass von „{2}“ nur „{1}“ blieb</translation>
    </message>
    <message>
        <source>the field holds at most {} characters, and the secret is longer</source>
        <translation>das Feld fasst höchstens {} Zeichen, und das Geheimnis ist länger</translation>
    </message>
    <message>
        <source>the field does not hold the secret that was typed</source>
        <translation>das Feld enthält nicht das Geheimnis, das eingegeben wurde</translation>
    </message>
    <message>
        <source>the list has no entry '{}'</source>
        <translation>die Liste hat keinen Eintrag „{}“</translation>
    </message>
    <message>
        <source>a number can't be divided by 0</source>
        <translation>eine Zahl kann nicht durch 0 geteilt werden</translation>
    </message>
    <message>
        <source>the list has no entry at this place</source>
        <translation>die Liste hat an dieser Stelle keinen Eintrag</translation>
    </message>
    <message>
        <source>a value that is needed here is empty</source>
        <translation>ein Wert, der hier gebraucht wird, ist leer</translation>
    </message>
    <message>
        <source>a text and a number can't be added. Write them as one text: Total: $total</source>
        <translation>ein Text und eine Zahl können nicht addiert werden. Schreiben Sie sie als einen Text: Summe: $total</translation>
    </message>
    <message>
        <source>this recognition server sends no reports. Choose an e-mail account under "Delivery"</source>
        <translation>dieser Erkennungsserver sendet keine Berichte. Wählen Sie unter „Zustellung“ ein E-Mail-Konto</translation>
    </message>
    <message>
        <source>a value that is needed here has neither columns nor entries</source>
        <translation>ein Wert, der hier gebraucht wird, hat weder Spalten noch Einträge</translation>
    </message>
    <message>
        <source>a server gives no answer. Check the network, and the address of the server. {detail}</source>
        <translation>ein Server antwortet nicht. Prüfen Sie das Netzwerk und die Adresse des Servers. {detail}</translation>
    </message>
    <message>
        <source>the recognition server refuses your account. Check it under Settings &gt; Edit Configuration &gt; Tarvik. {detail}</source>
        <translation>der Erkennungsserver lehnt Ihr Konto ab. Prüfen Sie es unter Einstellungen &gt; Konfiguration bearbeiten &gt; Tarvik. {detail}</translation>
    </message>
</context>
<context>
    <name>GetClipboardDesktopAction</name>
    <message>
        <source>Variable name is empty!</source>
        <translation>Der Variablenname ist leer!</translation>
    </message>
</context>
<context>
    <name>GetClipboardRDPAction</name>
    <message>
        <source>Variable name is empty!</source>
        <translation>Der Variablenname ist leer!</translation>
    </message>
</context>
<context>
    <name>InputFormAction</name>
    <message>
        <source>There are no values to ask for.</source>
        <translation>Es gibt keine Werte, nach denen gefragt werden soll.</translation>
    </message>
</context>
<context>
    <name>LoadCSVFileAction</name>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Variable</translation>
    </message>
    <message>
        <source>File path is empty!</source>
        <translation>Der Dateipfad ist leer!</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Der Variablenname ist leer!</translation>
    </message>
</context>
<context>
    <name>MailAccount</name>
    <message>
        <source>The vault has no account that reads e-mails. Add one there.</source>
        <translation>Im Tresor ist kein Konto, das E-Mails liest. Fügen Sie dort eines hinzu.</translation>
    </message>
    <message>
        <source>The vault has no account that sends e-mails. Add one there.</source>
        <translation>Im Tresor ist kein Konto, das E-Mails sendet. Fügen Sie dort eines hinzu.</translation>
    </message>
    <message>
        <source>The vault has no account "{}" that reads e-mails.</source>
        <translation>Im Tresor ist kein Konto „{}“, das E-Mails liest.</translation>
    </message>
    <message>
        <source>The vault has no account "{}" that sends e-mails.</source>
        <translation>Im Tresor ist kein Konto „{}“, das E-Mails sendet.</translation>
    </message>
    <message>
        <source>Choose the e-mail account that sends the report.</source>
        <translation>Wählen Sie das E-Mail-Konto, das den Bericht sendet.</translation>
    </message>
</context>
<context>
    <name>MissingSecrets</name>
    <message>
        <source>The hidden text in &quot;{}&quot; is not on this machine. Type it again, or import the vault of the machine that has it.</source>
        <translation>Der verborgene Text in „{}“ fehlt auf diesem Rechner. Geben Sie ihn neu ein, oder importieren Sie den Tresor des Rechners, der ihn hat.</translation>
    </message>
    <message>
        <source>The secret &quot;{}&quot; is not on this machine. Add it to the vault.</source>
        <translation>Das Geheimnis „{}“ fehlt auf diesem Rechner. Fügen Sie es dem Tresor hinzu.</translation>
    </message>
</context>
<context>
    <name>SecretsOfRunDialog</name>
    <message>
        <source>An e-mail account: add it in the vault.</source>
        <translation>Ein E-Mail-Konto: Fügen Sie es im Tresor hinzu.</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Open the vault</source>
        <translation>Tresor öffnen</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Ausführen</translation>
    </message>
    <message>
        <source>Secrets for this run</source>
        <translation>Geheimnisse für diesen Lauf</translation>
    </message>
    <message>
        <source>The run needs secrets that are not on this machine. Type them here; the vault keeps them. Or open the vault and import them from a file.</source>
        <translation>Der Lauf braucht Geheimnisse, die auf diesem Rechner fehlen. Geben Sie sie hier ein; der Tresor bewahrt sie auf. Oder öffnen Sie den Tresor und importieren Sie sie aus einer Datei.</translation>
    </message>
</context>
<context>
    <name>StartProcessDesktopAction</name>
    <message>
        <source>Command is empty!</source>
        <translation>Der Befehl ist leer!</translation>
    </message>
</context>
<context>
    <name>StartProcessRDPAction</name>
    <message>
        <source>Command is empty!</source>
        <translation>Der Befehl ist leer!</translation>
    </message>
</context>
<context>
    <name>_FontSizeWidget</name>
    <message>
        <source>Font Size:</source>
        <translation>Schriftgröße:</translation>
    </message>
</context>
<context>
    <name>_ThemeWidget</name>
    <message>
        <source>Theme:</source>
        <translation>Design:</translation>
    </message>
</context>
<context>
    <name>AboutDialog</name>
    <message>
        <source>0.0.0 (build 0)</source>
        <translation>0.0.0 (Build 0)</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Tool for automation of repetitive pc tasks.&lt;/p&gt;&lt;p&gt;&lt;a href="{web_site}"&gt;&lt;span style=" text-decoration: underline; color:#1d99f3;"&gt;{web_site}&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Werkzeug zur Automatisierung sich wiederholender PC-Aufgaben.&lt;/p&gt;&lt;p&gt;&lt;a href="{web_site}"&gt;&lt;span style=" text-decoration: underline; color:#1d99f3;"&gt;{web_site}&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>About Tarvik Editor</source>
        <translation>Über Tarvik Editor</translation>
    </message>
    <message>
        <source>Editor</source>
        <translation>Editor</translation>
    </message>
    <message>
        <source>© 2025–2026 Tarvik
All rights reserved.</source>
        <translation>© 2025–2026 Tarvik
Alle Rechte vorbehalten.</translation>
    </message>
    <message>
        <source>© 2025–{current_year} Tarvik
All rights reserved.</source>
        <translation>© 2025–{current_year} Tarvik
Alle Rechte vorbehalten.</translation>
    </message>
</context>
<context>
    <name>action_menu</name>
    <message>
        <source>AI</source>
        <translation>KI</translation>
    </message>
    <message>
        <source>Email</source>
        <translation>E-Mail</translation>
    </message>
    <message>
        <source>Excel</source>
        <translation>Excel</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Dateien</translation>
    </message>
    <message>
        <source>Flow Control</source>
        <translation>Ablaufsteuerung</translation>
    </message>
    <message>
        <source>Keyboard</source>
        <translation>Tastatur</translation>
    </message>
    <message>
        <source>Loop</source>
        <translation>Schleife</translation>
    </message>
    <message>
        <source>Mouse</source>
        <translation>Maus</translation>
    </message>
    <message>
        <source>Notification</source>
        <translation>Benachrichtigung</translation>
    </message>
    <message>
        <source>PDF</source>
        <translation>PDF</translation>
    </message>
    <message>
        <source>Project</source>
        <translation>Projekt</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Bildschirm</translation>
    </message>
    <message>
        <source>Start Process</source>
        <translation>Prozess starten</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>Werkzeuge</translation>
    </message>
    <message>
        <source>Wait</source>
        <translation>Warten</translation>
    </message>
</context>
<context>
    <name>action_name</name>
    <message>
        <source>AI Read</source>
        <translation>Mit KI lesen</translation>
    </message>
    <message>
        <source>Add Image</source>
        <translation>Bild hinzufügen</translation>
    </message>
    <message>
        <source>Add Mask</source>
        <translation>Maske hinzufügen</translation>
    </message>
    <message>
        <source>Add Message</source>
        <translation>Nachricht hinzufügen</translation>
    </message>
    <message>
        <source>Assert</source>
        <translation>Prüfen</translation>
    </message>
    <message>
        <source>Block</source>
        <translation>Block</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Leeren</translation>
    </message>
    <message>
        <source>Click</source>
        <translation>Klick</translation>
    </message>
    <message>
        <source>Clipboard Get</source>
        <translation>Zwischenablage abrufen</translation>
    </message>
    <message>
        <source>Clipboard Set</source>
        <translation>Zwischenablage setzen</translation>
    </message>
    <message>
        <source>Close All Windows</source>
        <translation>Alle Fenster schließen</translation>
    </message>
    <message>
        <source>Comment</source>
        <translation>Kommentar</translation>
    </message>
    <message>
        <source>Condition</source>
        <translation>Bedingung</translation>
    </message>
    <message>
        <source>Constant</source>
        <translation>Konstante</translation>
    </message>
    <message>
        <source>Copy Email</source>
        <translation>E-Mail kopieren</translation>
    </message>
    <message>
        <source>Copy File</source>
        <translation>Datei kopieren</translation>
    </message>
    <message>
        <source>Create Client (deprecated)</source>
        <translation>Client erstellen (veraltet)</translation>
    </message>
    <message>
        <source>Create Directory</source>
        <translation>Ordner erstellen</translation>
    </message>
    <message>
        <source>Create variable</source>
        <translation>Variable erstellen</translation>
    </message>
    <message>
        <source>Cursor</source>
        <translation>Cursor</translation>
    </message>
    <message>
        <source>Delete Email</source>
        <translation>E-Mail löschen</translation>
    </message>
    <message>
        <source>Delete Email (deprecated)</source>
        <translation>E-Mail löschen (veraltet)</translation>
    </message>
    <message>
        <source>Double click</source>
        <translation>Doppelklick</translation>
    </message>
    <message>
        <source>Drag &amp; Drop</source>
        <translation>Drag &amp; Drop</translation>
    </message>
    <message>
        <source>Execute SQL</source>
        <translation>SQL ausführen</translation>
    </message>
    <message>
        <source>Exit</source>
        <translation>Beenden</translation>
    </message>
    <message>
        <source>Extract PDF custom</source>
        <translation>PDF benutzerdefiniert extrahieren</translation>
    </message>
    <message>
        <source>Forward Email</source>
        <translation>E-Mail weiterleiten</translation>
    </message>
    <message>
        <source>Get</source>
        <translation>Auslesen</translation>
    </message>
    <message>
        <source>Get File From Remote Machine</source>
        <translation>Datei vom entfernten Rechner holen</translation>
    </message>
    <message>
        <source>Import Scenario</source>
        <translation>Szenario importieren</translation>
    </message>
    <message>
        <source>Input Form</source>
        <translation>Eingabeformular</translation>
    </message>
    <message>
        <source>Invalid Action</source>
        <translation>Ungültige Aktion</translation>
    </message>
    <message>
        <source>Key Shortcut</source>
        <translation>Tastenkombination</translation>
    </message>
    <message>
        <source>Load CSV File</source>
        <translation>CSV-Datei laden</translation>
    </message>
    <message>
        <source>Mark Email Seen / Unseen</source>
        <translation>E-Mail als gelesen / ungelesen markieren</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>Bewegen</translation>
    </message>
    <message>
        <source>Move Email</source>
        <translation>E-Mail verschieben</translation>
    </message>
    <message>
        <source>Move Email (deprecated)</source>
        <translation>E-Mail verschieben (veraltet)</translation>
    </message>
    <message>
        <source>Move File</source>
        <translation>Datei verschieben</translation>
    </message>
    <message>
        <source>Open Folder</source>
        <translation>Ordner öffnen</translation>
    </message>
    <message>
        <source>Open URL</source>
        <translation>URL öffnen</translation>
    </message>
    <message>
        <source>Process Invoice</source>
        <translation>Rechnung verarbeiten</translation>
    </message>
    <message>
        <source>Prompt Actions</source>
        <translation>Prompt-Aktionen</translation>
    </message>
    <message>
        <source>Python Code</source>
        <translation>Python-Code</translation>
    </message>
    <message>
        <source>Read Emails</source>
        <translation>E-Mails lesen</translation>
    </message>
    <message>
        <source>Read Emails (deprecated)</source>
        <translation>E-Mails lesen (veraltet)</translation>
    </message>
    <message>
        <source>Remove File</source>
        <translation>Datei entfernen</translation>
    </message>
    <message>
        <source>Remove Masks</source>
        <translation>Masken entfernen</translation>
    </message>
    <message>
        <source>Remove Working Area</source>
        <translation>Arbeitsbereich entfernen</translation>
    </message>
    <message>
        <source>Repeat for each item in</source>
        <translation>Für jedes Element wiederholen in</translation>
    </message>
    <message>
        <source>Repeat while</source>
        <translation>Wiederholen, solange</translation>
    </message>
    <message>
        <source>Repeat x times</source>
        <translation>x-mal wiederholen</translation>
    </message>
    <message>
        <source>Right click</source>
        <translation>Rechtsklick</translation>
    </message>
    <message>
        <source>Scroll</source>
        <translation>Scrollen</translation>
    </message>
    <message>
        <source>Scroll Until</source>
        <translation>Scrollen bis</translation>
    </message>
    <message>
        <source>Section</source>
        <translation>Abschnitt</translation>
    </message>
    <message>
        <source>Send As Email</source>
        <translation>Als E-Mail senden</translation>
    </message>
    <message>
        <source>Send Email</source>
        <translation>E-Mail senden</translation>
    </message>
    <message>
        <source>Send Email (deprecated)</source>
        <translation>E-Mail senden (veraltet)</translation>
    </message>
    <message>
        <source>Send Slack Message</source>
        <translation>Slack-Nachricht senden</translation>
    </message>
    <message>
        <source>Send Teams Message</source>
        <translation>Teams-Nachricht senden</translation>
    </message>
    <message>
        <source>Set Working Area</source>
        <translation>Arbeitsbereich festlegen</translation>
    </message>
    <message>
        <source>Skip to the next iteration</source>
        <translation>Zum nächsten Durchlauf springen</translation>
    </message>
    <message>
        <source>Sleep</source>
        <translation>Pause</translation>
    </message>
    <message>
        <source>Stop the loop</source>
        <translation>Schleife beenden</translation>
    </message>
    <message>
        <source>Tarvik PDF Reader</source>
        <translation>Tarvik PDF Reader</translation>
    </message>
    <message>
        <source>Transfer File To Remote Machine</source>
        <translation>Datei auf den entfernten Rechner übertragen</translation>
    </message>
    <message>
        <source>Type Text</source>
        <translation>Text eingeben</translation>
    </message>
    <message>
        <source>Wait For</source>
        <translation>Warten auf</translation>
    </message>
    <message>
        <source>Wait Until Disappear</source>
        <translation>Warten bis Verschwinden</translation>
    </message>
    <message>
        <source>[Desktop] Custom Command</source>
        <translation>[Desktop] Benutzerdefinierter Befehl</translation>
    </message>
    <message>
        <source>[RDP] Clipboard Get</source>
        <translation>[RDP] Zwischenablage abrufen</translation>
    </message>
    <message>
        <source>[RDP] Clipboard Set</source>
        <translation>[RDP] Zwischenablage setzen</translation>
    </message>
    <message>
        <source>[RDP] Custom Command</source>
        <translation>[RDP] Benutzerdefinierter Befehl</translation>
    </message>
    <message>
        <source>[RDP] Open URL</source>
        <translation>[RDP] URL öffnen</translation>
    </message>
    <message>
        <source>🔴 False</source>
        <translation>🔴 Falsch</translation>
    </message>
    <message>
        <source>🟢 True</source>
        <translation>🟢 Wahr</translation>
    </message>
</context>
<context>
    <name>ActionEditPage</name>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Speichern</translation>
    </message>
    <message>
        <source>Save and Execute</source>
        <translation>Speichern und ausführen</translation>
    </message>
    <message>
        <source>Show additional settings</source>
        <translation>Zusätzliche Einstellungen anzeigen</translation>
    </message>
</context>
<context>
    <name>ActionEditWizard</name>
    <message>
        <source>Close without saving?</source>
        <translation>Ohne Speichern schließen?</translation>
    </message>
    <message>
        <source>What you have changed here would be lost.</source>
        <translation>Was Sie hier geändert haben, ginge verloren.</translation>
    </message>
    <message>
        <source>Create {} action</source>
        <translation>Aktion „{}“ erstellen</translation>
    </message>
    <message>
        <source>Edit {} action</source>
        <translation>Aktion „{}“ bearbeiten</translation>
    </message>
    <message>
        <source>Finding the element on the screen...</source>
        <translation>Das Element wird auf dem Bildschirm gesucht...</translation>
    </message>
    <message>
        <source>The element wasn't found again. Choose what to look for.</source>
        <translation>Das Element wurde nicht wiedergefunden. Wählen Sie, wonach gesucht wird.</translation>
    </message>
</context>
<context>
    <name>ActionContext</name>
    <message>
        <source>The robot doesn't see what is behind the editor's windows. If it is there, move them away or make them smaller.</source>
        <translation>Der Roboter sieht nicht, was hinter den Fenstern des Editors ist. Wenn es dort ist, schieben Sie sie weg oder machen Sie sie kleiner.</translation>
    </message>
    <message>
        <source>Choose a search object first. It says what to look for on the screen.</source>
        <translation>Wählen Sie zuerst ein Suchobjekt. Es sagt, was auf dem Bildschirm gesucht wird.</translation>
    </message>
</context>
<context>
    <name>ActionSearchWidget</name>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Search actions...</source>
        <translation>Aktionen suchen...</translation>
    </message>
</context>
<context>
    <name>ActionsMenu</name>
    <message>
        <source>No action found</source>
        <translation>Keine Aktion gefunden</translation>
    </message>
</context>
<context>
    <name>AddImageToPDFAction</name>
    <message>
        <source>Image</source>
        <translation>Bild</translation>
    </message>
    <message>
        <source>Image file path is required</source>
        <translation>Der Pfad der Bilddatei fehlt</translation>
    </message>
    <message>
        <source>Input PDF file path is required</source>
        <translation>Der Pfad der PDF-Eingabedatei fehlt</translation>
    </message>
    <message>
        <source>Output PDF file path is required</source>
        <translation>Der Pfad der PDF-Ausgabedatei fehlt</translation>
    </message>
</context>
<context>
    <name>AddMaskAction</name>
    <message>
        <source>Add Mask</source>
        <translation>Maske hinzufügen</translation>
    </message>
    <message>
        <source>With Mask</source>
        <translation>Mit Maske</translation>
    </message>
</context>
<context>
    <name>AIHistorySelector</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>Clear all history</source>
        <translation>Gesamten Verlauf löschen</translation>
    </message>
    <message>
        <source>Delete selected history item</source>
        <translation>Ausgewähltes Verlaufselement löschen</translation>
    </message>
    <message>
        <source>Recent Prompts...</source>
        <translation>Letzte Prompts...</translation>
    </message>
</context>
<context>
    <name>AIPromptWidget</name>
    <message>
        <source>Accept</source>
        <translation>Akzeptieren</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Ctrl+Enter</source>
        <translation>Ctrl+Enter</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Fehler: {}</translation>
    </message>
    <message>
        <source>Generate</source>
        <translation>Generieren</translation>
    </message>
    <message>
        <source>Generate a new prompt based on the modified actions</source>
        <translation>Einen neuen Prompt basierend auf den geänderten Aktionen generieren</translation>
    </message>
    <message>
        <source>Generated actions were manually modified in the tree.</source>
        <translation>Generierte Aktionen wurden im Baum manuell geändert.</translation>
    </message>
    <message>
        <source>Generation failed: {}</source>
        <translation>Generierung fehlgeschlagen: {}</translation>
    </message>
    <message>
        <source>Note: {}</source>
        <translation>Hinweis: {}</translation>
    </message>
    <message>
        <source>Regenerate Prompt</source>
        <translation>Prompt neu generieren</translation>
    </message>
    <message>
        <source>Regeneration failed: {}</source>
        <translation>Neugenerierung fehlgeschlagen: {}</translation>
    </message>
    <message>
        <source>No robot is connected. Click "Connect" first, then you can use AI.</source>
        <translation>Es ist kein Roboter verbunden. Klicken Sie zuerst auf „Verbinden“, dann können Sie KI nutzen.</translation>
    </message>
    <message>
        <source>Successfully generated {count} action(s).</source>
        <translation>{count} Aktion(en) erfolgreich generiert.</translation>
    </message>
    <message>
        <source>The answer is empty.</source>
        <translation>Die Antwort ist leer.</translation>
    </message>
</context>
<context>
    <name>AIResultPreview</name>
    <message>
        <source>Generated actions:</source>
        <translation>Generierte Aktionen:</translation>
    </message>
</context>
<context>
    <name>AssignAction</name>
    <message>
        <source>Set</source>
        <translation>Setzen</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Auf</translation>
    </message>
</context>
<context>
    <name>BaseDateFormatWidget</name>
    <message>
        <source>Full - based on country</source>
        <translation>Vollständig - je nach Land</translation>
    </message>
    <message>
        <source>Long - based on country</source>
        <translation>Lang - je nach Land</translation>
    </message>
    <message>
        <source>Medium - based on country</source>
        <translation>Mittel - je nach Land</translation>
    </message>
    <message>
        <source>Short - based on country</source>
        <translation>Kurz - je nach Land</translation>
    </message>
</context>
<context>
    <name>BasePositionalElementValue</name>
    <message>
        <source>above</source>
        <translation>über</translation>
    </message>
    <message>
        <source>below</source>
        <translation>unter</translation>
    </message>
    <message>
        <source>on the left of</source>
        <translation>links von</translation>
    </message>
    <message>
        <source>on the right of</source>
        <translation>rechts von</translation>
    </message>
</context>
<context>
    <name>CarouselWidget</name>
    <message>
        <source>100%</source>
        <translation>100%</translation>
    </message>
    <message>
        <source>Drag to scrub screenshots. Red dot = error, orange dot = warning — click 'Go to Error' to jump there.</source>
        <translation>Ziehen, um durch Screenshots zu navigieren. Roter Punkt = Fehler, oranger Punkt = Warnung — klicken Sie auf 'Zum Fehler springen', um dorthin zu gelangen.</translation>
    </message>
    <message>
        <source>Fit Window</source>
        <translation>An Fenster anpassen</translation>
    </message>
    <message>
        <source>Fit image to window</source>
        <translation>Bild an Fenster anpassen</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Generate Images</source>
        <translation>Bilder generieren</translation>
    </message>
    <message>
        <source>Generating images…</source>
        <translation>Bilder werden generiert…</translation>
    </message>
    <message>
        <source>Go to Error</source>
        <translation>Zum Fehler springen</translation>
    </message>
    <message>
        <source>Go to error screenshot</source>
        <translation>Zum Fehler-Screenshot springen</translation>
    </message>
    <message>
        <source>Next frame</source>
        <translation>Nächstes Bild</translation>
    </message>
    <message>
        <source>Play through screenshots</source>
        <translation>Screenshots abspielen</translation>
    </message>
    <message>
        <source>Playback interval between frames</source>
        <translation>Wiedergabeintervall zwischen Bildern</translation>
    </message>
    <message>
        <source>Previous frame</source>
        <translation>Vorheriges Bild</translation>
    </message>
    <message>
        <source>Regenerate annotated screenshots from raw metadata</source>
        <translation>Annotierte Screenshots aus Rohmetadaten neu generieren</translation>
    </message>
    <message>
        <source>Reset to actual size (100%)</source>
        <translation>Auf tatsächliche Größe zurücksetzen (100%)</translation>
    </message>
    <message>
        <source>Speed:</source>
        <translation>Geschwindigkeit:</translation>
    </message>
    <message>
        <source>Stop playback</source>
        <translation>Wiedergabe stoppen</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Vergrößern</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Verkleinern</translation>
    </message>
</context>
<context>
    <name>ClickAction</name>
    <message>
        <source>Modifiers</source>
        <translation>Zusatztasten</translation>
    </message>
    <message>
        <source>On</source>
        <translation>Auf</translation>
    </message>
</context>
<context>
    <name>CodeSuggestionPopup</name>
    <message>
        <source>Constants</source>
        <translation>Konstanten</translation>
    </message>
    <message>
        <source>Date &amp; Time</source>
        <translation>Datum &amp; Uhrzeit</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Allgemein</translation>
    </message>
    <message>
        <source>Math</source>
        <translation>Mathematik</translation>
    </message>
    <message>
        <source>Operators</source>
        <translation>Operatoren</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Variablen</translation>
    </message>
</context>
<context>
    <name>CollapsableGroupBox</name>
    <message>
        <source>Enable</source>
        <translation>Aktivieren</translation>
    </message>
</context>
<context>
    <name>CommandsTreeView</name>
    <message>
        <source>AI Prompt...</source>
        <translation>KI-Prompt...</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopieren</translation>
    </message>
    <message>
        <source>Copy as Python</source>
        <translation>Als Python kopieren</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Delete action</source>
        <translation>Aktion löschen</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>Duplizieren</translation>
    </message>
    <message>
        <source>Edit</source>
        <translation>Bearbeiten</translation>
    </message>
    <message>
        <source>Move cursor above</source>
        <translation>Cursor darüber bewegen</translation>
    </message>
    <message>
        <source>Move cursor below</source>
        <translation>Cursor darunter bewegen</translation>
    </message>
    <message>
        <source>Move cursor inside</source>
        <translation>Cursor hinein bewegen</translation>
    </message>
    <message>
        <source>One or more selected actions are not deletable.</source>
        <translation>Eine oder mehrere ausgewählte Aktionen können nicht gelöscht werden.</translation>
    </message>
    <message>
        <source>Paste</source>
        <translation>Einfügen</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Neu laden</translation>
    </message>
    <message>
        <source>Reset cursor</source>
        <translation>Cursor zurücksetzen</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Ausführen</translation>
    </message>
    <message>
        <source>Run to end</source>
        <translation>Bis zum Ende ausführen</translation>
    </message>
    <message>
        <source>Run to end of block</source>
        <translation>Bis zum Ende des Blocks ausführen</translation>
    </message>
    <message>
        <source>Set State</source>
        <translation>Status setzen</translation>
    </message>
    <message>
        <source>This scenario has no commands yet.

Begin with "Add". Or click "Teach robot" and right-click an element on its screen.</source>
        <translation>Dieses Szenario hat noch keine Befehle.

Beginnen Sie mit „Hinzufügen“. Oder klicken Sie auf „Roboter anlernen“ und dann mit der rechten Maustaste auf ein Element auf seinem Bildschirm.</translation>
    </message>
    <message>
        <source>Imported block</source>
        <translation>Importierter Block</translation>
    </message>
    <message>
        <source>This block comes from the project {}. Open that project to change it there; this one then follows.</source>
        <translation>Dieser Block kommt aus dem Projekt {}. Öffnen Sie jenes Projekt, um ihn dort zu ändern; dieses folgt dann.</translation>
    </message>
</context>
<context>
    <name>CommandsWidget</name>
    <message>
        <source>Add</source>
        <translation>Hinzufügen</translation>
    </message>
    <message>
        <source>Add command</source>
        <translation>Befehl hinzufügen</translation>
    </message>
    <message>
        <source>Execute all commands</source>
        <translation>Alle Befehle ausführen</translation>
    </message>
    <message>
        <source>Force Stop</source>
        <translation>Stopp erzwingen</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Run all</source>
        <translation>Alle ausführen</translation>
    </message>
    <message>
        <source>Search</source>
        <translation>Suchen</translation>
    </message>
    <message>
        <source>Search commands...</source>
        <translation>Befehle suchen...</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Einstellungen</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Stopp</translation>
    </message>
    <message>
        <source>Stop execution</source>
        <translation>Ausführung stoppen</translation>
    </message>
    <message>
        <source>Toggle search</source>
        <translation>Suche umschalten</translation>
    </message>
</context>
<context>
    <name>common_log_widgets</name>
    <message>
        <source>Open Folder</source>
        <translation>Ordner öffnen</translation>
    </message>
</context>
<context>
    <name>configuration_editor_dialog</name>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:12pt; font-weight:700;"&gt;Tarvik configuration&lt;/span&gt;&lt;span style=" font-weight:700;"&gt;&lt;br/&gt;&lt;/span&gt;visit &lt;a href="{documentation}"&gt;&lt;span style=" text-decoration: underline; color:#308cc6;"&gt;Docs&lt;/span&gt;&lt;/a&gt; for more information&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:12pt; font-weight:700;"&gt;Tarvik-Konfiguration&lt;/span&gt;&lt;span style=" font-weight:700;"&gt;&lt;br/&gt;&lt;/span&gt;weitere Informationen in der &lt;a href="{documentation}"&gt;&lt;span style=" text-decoration: underline; color:#308cc6;"&gt;Dokumentation&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>API Key</source>
        <translation>API-Schlüssel</translation>
    </message>
    <message>
        <source>API URL</source>
        <translation>API-URL</translation>
    </message>
    <message>
        <source>CRITICAL</source>
        <translation>CRITICAL</translation>
    </message>
    <message>
        <source>Chromedriver Path</source>
        <translation>Chromedriver-Pfad</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>Client-ID</translation>
    </message>
    <message>
        <source>Credentials</source>
        <translation>Anmeldedaten</translation>
    </message>
    <message>
        <source>DEBUG</source>
        <translation>DEBUG</translation>
    </message>
    <message>
        <source>ERROR</source>
        <translation>ERROR</translation>
    </message>
    <message>
        <source>Edit configuration</source>
        <translation>Konfiguration bearbeiten</translation>
    </message>
    <message>
        <source>Enable Cache</source>
        <translation>Cache aktivieren</translation>
    </message>
    <message>
        <source>INFO</source>
        <translation>INFO</translation>
    </message>
    <message>
        <source>Logging Level</source>
        <translation>Protokollierungsstufe</translation>
    </message>
    <message>
        <source>Max cache</source>
        <translation>Max. Cache</translation>
    </message>
    <message>
        <source>Other</source>
        <translation>Sonstige</translation>
    </message>
    <message>
        <source>Test Credentials</source>
        <translation>Anmeldedaten testen</translation>
    </message>
    <message>
        <source>Vision Server</source>
        <translation>Erkennungsserver</translation>
    </message>
    <message>
        <source>WARNING</source>
        <translation>WARNING</translation>
    </message>
</context>
<context>
    <name>ConstantAction</name>
    <message>
        <source>Set</source>
        <translation>Setzen</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Auf</translation>
    </message>
</context>
<context>
    <name>CopyEmail</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Destination</source>
        <translation>Ziel</translation>
    </message>
    <message>
        <source>Destination Folder cannot be empty</source>
        <translation>Der Zielordner darf nicht leer sein</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Die Variable mit der E-Mail-Nachricht darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>CopyFileAction</name>
    <message>
        <source>Dest</source>
        <translation>Ziel</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Quelle</translation>
    </message>
</context>
<context>
    <name>CreateDirectoryAction</name>
    <message>
        <source>Dir</source>
        <translation>Verzeichnis</translation>
    </message>
</context>
<context>
    <name>CreateEmailClientAction</name>
    <message>
        <source>Client</source>
        <translation>Client</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Der Variablenname darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>CreateRobotDialog</name>
    <message>
        <source>Trust this certificate</source>
        <translation>Diesem Zertifikat vertrauen</translation>
    </message>
    <message>
        <source>Are you sure you want to delete profile {}?</source>
        <translation>Möchten Sie das Profil {} wirklich löschen?</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Choose a display</source>
        <translation>Wählen Sie einen Bildschirm</translation>
    </message>
    <message>
        <source>Connect</source>
        <translation>Verbinden</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Delete profile</source>
        <translation>Profil löschen</translation>
    </message>
    <message>
        <source>Desktop</source>
        <translation>Desktop</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>Duplizieren</translation>
    </message>
    <message>
        <source>Input gateway password</source>
        <translation>Gateway-Passwort eingeben</translation>
    </message>
    <message>
        <source>Input password</source>
        <translation>Passwort eingeben</translation>
    </message>
    <message>
        <source>Name cannot be empty</source>
        <translation>Der Name darf nicht leer sein</translation>
    </message>
    <message>
        <source>Password:</source>
        <translation>Passwort:</translation>
    </message>
    <message>
        <source>Profile '{}' already exists. Do you want to overwrite it?</source>
        <translation>Profil '{}' existiert bereits. Möchten Sie es überschreiben?</translation>
    </message>
    <message>
        <source>Profile already exists</source>
        <translation>Profil existiert bereits</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Save Profile</source>
        <translation>Profil speichern</translation>
    </message>
    <message>
        <source>Save with password</source>
        <translation>Mit Passwort speichern</translation>
    </message>
    <message>
        <source>Save without password</source>
        <translation>Ohne Passwort speichern</translation>
    </message>
    <message>
        <source>Type in the address of the remote computer</source>
        <translation>Geben Sie die Adresse des entfernten Computers ein</translation>
    </message>
    <message>
        <source>Web</source>
        <translation>Web</translation>
    </message>
</context>
<context>
    <name>CreateRobotDialogWProfiles</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>Additional settings which are provided to chromedriver</source>
        <translation>Zusätzliche Einstellungen, die an den Chromedriver übergeben werden</translation>
    </message>
    <message>
        <source>Address</source>
        <translation>Adresse</translation>
    </message>
    <message>
        <source>Address*</source>
        <translation>Adresse*</translation>
    </message>
    <message>
        <source>Chrome Settings</source>
        <translation>Chrome-Einstellungen</translation>
    </message>
    <message>
        <source>Connection File</source>
        <translation>Verbindungsdatei</translation>
    </message>
    <message>
        <source>Default</source>
        <translation>Standard</translation>
    </message>
    <message>
        <source>Display ID</source>
        <translation>Nummer des Bildschirms</translation>
    </message>
    <message>
        <source>Domain</source>
        <translation>Domäne</translation>
    </message>
    <message>
        <source>Domain*</source>
        <translation>Domäne*</translation>
    </message>
    <message>
        <source>Driver Path</source>
        <translation>Treiber-Pfad</translation>
    </message>
    <message>
        <source>Enable autoreconnect</source>
        <translation>Automatische Wiederverbindung aktivieren</translation>
    </message>
    <message>
        <source>Enable unicode keyboard</source>
        <translation>Unicode-Tastatur aktivieren</translation>
    </message>
    <message>
        <source>Extra options</source>
        <translation>Zusätzliche Optionen</translation>
    </message>
    <message>
        <source>Gateway</source>
        <translation>Gateway</translation>
    </message>
    <message>
        <source>Name</source>
        <translation>Name</translation>
    </message>
    <message>
        <source>Open Environment</source>
        <translation>Umgebung öffnen</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Passwort</translation>
    </message>
    <message>
        <source>Password*</source>
        <translation>Passwort*</translation>
    </message>
    <message>
        <source>Path</source>
        <translation>Pfad</translation>
    </message>
    <message>
        <source>Path to chromedriver executable</source>
        <translation>Pfad zur ausführbaren Chromedriver-Datei</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Profile Name</source>
        <translation>Profilname</translation>
    </message>
    <message>
        <source>Robot Settings</source>
        <translation>Robotereinstellungen</translation>
    </message>
    <message>
        <source>Robot type:</source>
        <translation>Robotertyp:</translation>
    </message>
    <message>
        <source>Shared Folder</source>
        <translation>Freigegebener Ordner</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Benutzername</translation>
    </message>
    <message>
        <source>Username*</source>
        <translation>Benutzername*</translation>
    </message>
</context>
<context>
    <name>CsvDelimiterWidget</name>
    <message>
        <source>Auto-detect</source>
        <translation>Automatisch erkennen</translation>
    </message>
    <message>
        <source>Automatically detect line ending type</source>
        <translation>Zeilenendetyp automatisch erkennen</translation>
    </message>
    <message>
        <source>Automatically detect the column separator</source>
        <translation>Spaltentrennzeichen automatisch erkennen</translation>
    </message>
    <message>
        <source>Comma - Commonly used in EU locales</source>
        <translation>Komma - Häufig in EU-Gebietsschemata verwendet</translation>
    </message>
    <message>
        <source>Comma - Most common CSV delimiter</source>
        <translation>Komma - Häufigstes CSV-Trennzeichen</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>Benutzerdefiniert</translation>
    </message>
    <message>
        <source>Decimal point - Commonly used in US locales</source>
        <translation>Dezimalpunkt - Häufig in US-Gebietsschemata verwendet</translation>
    </message>
    <message>
        <source>Enter delimiter</source>
        <translation>Trennzeichen eingeben</translation>
    </message>
    <message>
        <source>Pipe - When data contains commas</source>
        <translation>Pipe - Wenn Daten Kommas enthalten</translation>
    </message>
    <message>
        <source>Semicolon - Common in European locales</source>
        <translation>Semikolon - Häufig in europäischen Gebietsschemata</translation>
    </message>
    <message>
        <source>Space</source>
        <translation>Leerzeichen</translation>
    </message>
    <message>
        <source>Space - Simple delimiter</source>
        <translation>Leerzeichen - Einfaches Trennzeichen</translation>
    </message>
    <message>
        <source>Tab</source>
        <translation>Tab</translation>
    </message>
    <message>
        <source>Tab - Used for TSV files</source>
        <translation>Tab - Für TSV-Dateien verwendet</translation>
    </message>
    <message>
        <source>User specified delimiter</source>
        <translation>Benutzerdefiniertes Trennzeichen</translation>
    </message>
</context>
<context>
    <name>CustomCommandMixin</name>
    <message>
        <source>Command</source>
        <translation>Befehl</translation>
    </message>
</context>
<context>
    <name>DailyScheduleWidget</name>
    <message>
        <source>Every day at {:02d}:{:02d}.</source>
        <translation>Täglich um {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Every {} days at {:02d}:{:02d}.</source>
        <translation>Alle {} Tage um {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Repeat every X days.</source>
        <translation>Alle X Tage wiederholen.</translation>
    </message>
    <message>
        <source>Repeat every:</source>
        <translation>Wiederholen alle:</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Startzeit:</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Zeit für die Ausführung der Aufgabe.</translation>
    </message>
    <message>
        <source>day(s)</source>
        <translation>Tag(e)</translation>
    </message>
</context>
<context>
    <name>DateFormatWidget</name>
    <message>
        <source>Day of month</source>
        <translation>Tag des Monats</translation>
    </message>
    <message>
        <source>Day of week name, 1-3 E's - abbreviation, 4 E's full name</source>
        <translation>Name des Wochentags, 1-3 E - Abkürzung, 4 E - vollständiger Name</translation>
    </message>
    <message>
        <source>Day of week number</source>
        <translation>Nummer des Wochentags</translation>
    </message>
    <message>
        <source>Day of year</source>
        <translation>Tag des Jahres</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Month, 1-2 M's - numerical, 3 M's - abbreviation, 4 M's - full name</source>
        <translation>Monat, 1-2 M - numerisch, 3 M - Abkürzung, 4 M - vollständiger Name</translation>
    </message>
    <message>
        <source>Preview: </source>
        <translation>Vorschau: </translation>
    </message>
    <message>
        <source>Week of month</source>
        <translation>Woche des Monats</translation>
    </message>
    <message>
        <source>Week of year</source>
        <translation>Woche des Jahres</translation>
    </message>
    <message>
        <source>Year</source>
        <translation>Jahr</translation>
    </message>
</context>
<context>
    <name>DatetimeFormatWidget</name>
    <message>
        <source>Day of month</source>
        <translation>Tag des Monats</translation>
    </message>
    <message>
        <source>Day of week name, 1-3 E's - abbreviation, 4 E's full name</source>
        <translation>Name des Wochentags, 1-3 E - Abkürzung, 4 E - vollständiger Name</translation>
    </message>
    <message>
        <source>Day of week number</source>
        <translation>Nummer des Wochentags</translation>
    </message>
    <message>
        <source>Day of year</source>
        <translation>Tag des Jahres</translation>
    </message>
    <message>
        <source>Hour [0-23]</source>
        <translation>Stunde [0-23]</translation>
    </message>
    <message>
        <source>Hour [1-12]</source>
        <translation>Stunde [1-12]</translation>
    </message>
    <message>
        <source>Minute, 1 or 2 for zero padding</source>
        <translation>Minute, 1 oder 2 für Nullauffüllung</translation>
    </message>
    <message>
        <source>Month, 1-2 M's - numerical, 3 M's - abbreviation, 4 M's - full name</source>
        <translation>Monat, 1-2 M - numerisch, 3 M - Abkürzung, 4 M - vollständiger Name</translation>
    </message>
    <message>
        <source>Second, 1 or 2 for zero padding</source>
        <translation>Sekunde, 1 oder 2 für Nullauffüllung</translation>
    </message>
    <message>
        <source>Week of month</source>
        <translation>Woche des Monats</translation>
    </message>
    <message>
        <source>Week of year</source>
        <translation>Woche des Jahres</translation>
    </message>
    <message>
        <source>Year</source>
        <translation>Jahr</translation>
    </message>
</context>
<context>
    <name>DecimalFormatWidget</name>
    <message>
        <source>'1' through '9' indicate rounding.</source>
        <translation>'1' bis '9' geben die Rundung an.</translation>
    </message>
    <message>
        <source>Decimal separator</source>
        <translation>Dezimaltrennzeichen</translation>
    </message>
    <message>
        <source>Default</source>
        <translation>Standard</translation>
    </message>
    <message>
        <source>Digit</source>
        <translation>Ziffer</translation>
    </message>
    <message>
        <source>Digit, zero shows as absent</source>
        <translation>Ziffer, Null wird als fehlend angezeigt</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Minus sign</source>
        <translation>Minuszeichen</translation>
    </message>
    <message>
        <source>Prefix positive exponents with localized plus sign</source>
        <translation>Positive Exponenten mit lokalisiertem Pluszeichen versehen</translation>
    </message>
    <message>
        <source>Preview: </source>
        <translation>Vorschau: </translation>
    </message>
    <message>
        <source>Round to two decimals</source>
        <translation>Auf zwei Dezimalstellen runden</translation>
    </message>
    <message>
        <source>Scientific</source>
        <translation>Wissenschaftlich</translation>
    </message>
    <message>
        <source>Separates mantissa and exponent in scientific notation</source>
        <translation>Trennt Mantisse und Exponent in wissenschaftlicher Notation</translation>
    </message>
    <message>
        <source>Separates positive and negative subpatterns</source>
        <translation>Trennt positive und negative Teilmuster</translation>
    </message>
    <message>
        <source>Significant digit</source>
        <translation>Signifikante Ziffer</translation>
    </message>
    <message>
        <source>Thousands grouping separator</source>
        <translation>Tausender-Gruppierungstrennzeichen</translation>
    </message>
    <message>
        <source>Thousands separator</source>
        <translation>Tausendertrennzeichen</translation>
    </message>
</context>
<context>
    <name>DeleteEmail</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Die Variable mit der E-Mail-Nachricht darf nicht leer sein</translation>
    </message>
    <message>
        <source>Email UUID cannot be empty</source>
        <translation>Die UUID der E-Mail darf nicht leer sein</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Quelle</translation>
    </message>
    <message>
        <source>Source Folder cannot be empty</source>
        <translation>Der Quellordner darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>DiagramViewWidget</name>
    <message>
        <source>100%</source>
        <translation>100%</translation>
    </message>
    <message>
        <source>Collapse All</source>
        <translation>Alle einklappen</translation>
    </message>
    <message>
        <source>Collapse All Sections</source>
        <translation>Alle Abschnitte einklappen</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagramm</translation>
    </message>
    <message>
        <source>Expand All</source>
        <translation>Alle ausklappen</translation>
    </message>
    <message>
        <source>Expand All Sections</source>
        <translation>Alle Abschnitte ausklappen</translation>
    </message>
    <message>
        <source>Export Diagram to PNG</source>
        <translation>Diagramm als PNG exportieren</translation>
    </message>
    <message>
        <source>Export to PNG</source>
        <translation>Als PNG exportieren</translation>
    </message>
    <message>
        <source>Fit Diagram to View</source>
        <translation>Diagramm an Ansicht anpassen</translation>
    </message>
    <message>
        <source>Fit to View</source>
        <translation>An Ansicht anpassen</translation>
    </message>
    <message>
        <source>Reset Zoom to 100%</source>
        <translation>Zoom auf 100% zurücksetzen</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Vergrößern</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Verkleinern</translation>
    </message>
</context>
<context>
    <name>DirectoryInputEdit</name>
    <message>
        <source>Browse for folder</source>
        <translation>Nach Ordner suchen</translation>
    </message>
    <message>
        <source>Select folder</source>
        <translation>Ordner auswählen</translation>
    </message>
    <message>
        <source>Select folder (optional)</source>
        <translation>Ordner auswählen (optional)</translation>
    </message>
</context>
<context>
    <name>DoubleClick</name>
    <message>
        <source>Modifiers</source>
        <translation>Zusatztasten</translation>
    </message>
    <message>
        <source>On</source>
        <translation>Auf</translation>
    </message>
</context>
<context>
    <name>DragAction</name>
    <message>
        <source>From</source>
        <translation>Von</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Nach</translation>
    </message>
</context>
<context>
    <name>EditConfigurationDialog</name>
    <message>
        <source>Please type in your credentials</source>
        <translation>Bitte geben Sie Ihre Anmeldedaten ein</translation>
    </message>
    <message>
        <source>Warning</source>
        <translation>Warnung</translation>
    </message>
    <message>
        <source>You have not set your API credentials. You cannot use Tarvik Editor without them. Do you want to exit?</source>
        <translation>Sie haben Ihre API-Anmeldedaten nicht festgelegt. Ohne sie können Sie Tarvik Editor nicht verwenden. Möchten Sie beenden?</translation>
    </message>
    <message>
        <source>You have unsaved changes. Do you want to exit?</source>
        <translation>Sie haben ungespeicherte Änderungen. Möchten Sie beenden?</translation>
    </message>
</context>
<context>
    <name>EditorRDPRobot</name>
    <message>
        <source>Nobody vouches for the certificate of this computer</source>
        <translation>Niemand bürgt für das Zertifikat dieses Computers</translation>
    </message>
    <message>
        <source>Certificate issue - try enabling 'Trust Server Certificate'</source>
        <translation>Zertifikatsproblem - versuchen Sie, 'Serverzertifikat vertrauen' zu aktivieren</translation>
    </message>
    <message>
        <source>Connection refused - check if RDP is enabled</source>
        <translation>Verbindung abgelehnt - prüfen Sie, ob RDP aktiviert ist</translation>
    </message>
    <message>
        <source>Connection timeout</source>
        <translation>Verbindungs-Timeout</translation>
    </message>
    <message>
        <source>Invalid credentials</source>
        <translation>Ungültige Anmeldedaten</translation>
    </message>
    <message>
        <source>Network error - check IP address and port</source>
        <translation>Netzwerkfehler - überprüfen Sie IP-Adresse und Port</translation>
    </message>
    <message>
        <source>Port 3389 is closed or blocked by firewall</source>
        <translation>Port 3389 ist geschlossen oder wird von der Firewall blockiert</translation>
    </message>
    <message>
        <source>Protocol error - incompatible version</source>
        <translation>Protokollfehler - inkompatible Version</translation>
    </message>
    <message>
        <source>RDP connection failed:</source>
        <translation>RDP-Verbindung fehlgeschlagen:</translation>
    </message>
    <message>
        <source>Target computer is unreachable</source>
        <translation>Zielcomputer ist nicht erreichbar</translation>
    </message>
    <message>
        <source>Unknown error</source>
        <translation>Unbekannter Fehler</translation>
    </message>
</context>
<context>
    <name>email_utils</name>
    <message>
        <source>An error occurred while sending the email. Detail: {detail}</source>
        <translation>Beim Senden der E-Mail ist ein Fehler aufgetreten. Detail: {detail}</translation>
    </message>
    <message>
        <source>Authentication failed — wrong username or password.</source>
        <translation>Authentifizierung fehlgeschlagen — falscher Benutzername oder Passwort.</translation>
    </message>
    <message>
        <source>Connection refused — the server is not accepting connections on this port.</source>
        <translation>Verbindung abgelehnt — der Server akzeptiert keine Verbindungen an diesem Port.</translation>
    </message>
    <message>
        <source>Connection timed out — the server did not respond in time.</source>
        <translation>Zeitüberschreitung der Verbindung — der Server hat nicht rechtzeitig geantwortet.</translation>
    </message>
    <message>
        <source>Could not connect to the mail server for sending emails.</source>
        <translation>Verbindung zum Mailserver zum Senden von E-Mails fehlgeschlagen.</translation>
    </message>
    <message>
        <source>Could not connect to the mail server. Detail: {detail}</source>
        <translation>Verbindung zum Mailserver fehlgeschlagen. Detail: {detail}</translation>
    </message>
    <message>
        <source>Could not reach the mail server. Detail: {detail}</source>
        <translation>Mailserver konnte nicht erreicht werden. Detail: {detail}</translation>
    </message>
    <message>
        <source>Secure connection failed — please check the encryption (StartTLS / SSL) settings and the port number.</source>
        <translation>Sichere Verbindung fehlgeschlagen — bitte überprüfen Sie die Verschlüsselungseinstellungen (StartTLS / SSL) und die Portnummer.</translation>
    </message>
    <message>
        <source>This machine does not trust the certificate of the mail server. Ask its administrator for a trusted one, or switch on &quot;Disable SSL verification&quot; if you know the server.</source>
        <translation>Dieser Rechner vertraut dem Zertifikat des Mailservers nicht. Bitten Sie dessen Administrator um ein vertrauenswürdiges, oder schalten Sie „SSL-Verifizierung deaktivieren“ ein, wenn Sie den Server kennen.</translation>
    </message>
    <message>
        <source>Server not found — please check the server address.</source>
        <translation>Server nicht gefunden — bitte überprüfen Sie die Serveradresse.</translation>
    </message>
    <message>
        <source>The mail server closed the connection while sending emails.</source>
        <translation>Der Mailserver hat die Verbindung während des Sendens von E-Mails geschlossen.</translation>
    </message>
    <message>
        <source>The mailbox has no such folder. Create it in your mail program, or type the name of another one. Detail: {detail}</source>
        <translation>Das Postfach hat keinen solchen Ordner. Legen Sie ihn in Ihrem Mailprogramm an, oder geben Sie den Namen eines anderen ein. Detail: {detail}</translation>
    </message>
    <message>
        <source>The mail server rejected the request while receiving emails. Detail: {detail}</source>
        <translation>Der Mailserver hat die Anfrage beim Empfangen von E-Mails abgelehnt. Detail: {detail}</translation>
    </message>
</context>
<context>
    <name>EmailSeenStatus</name>
    <message>
        <source>All emails</source>
        <translation>Alle E-Mails</translation>
    </message>
    <message>
        <source>Only seen emails</source>
        <translation>Nur gelesene E-Mails</translation>
    </message>
    <message>
        <source>Only unseen emails</source>
        <translation>Nur ungelesene E-Mails</translation>
    </message>
</context>
<context>
    <name>EnableStateEnum</name>
    <message>
        <source>Disabled</source>
        <translation>Deaktiviert</translation>
    </message>
    <message>
        <source>Enabled</source>
        <translation>Aktiviert</translation>
    </message>
    <message>
        <source>Enabled (Prod)</source>
        <translation>Aktiviert (Prod)</translation>
    </message>
    <message>
        <source>Enabled (Test)</source>
        <translation>Aktiviert (Test)</translation>
    </message>
    <message>
        <source>Run Always</source>
        <translation>Immer ausführen</translation>
    </message>
    <message>
        <source>Run on Failure</source>
        <translation>Bei Fehler ausführen</translation>
    </message>
</context>
<context>
    <name>EnvironmentWidget</name>
    <message>
        <source>Prod</source>
        <translation>Prod</translation>
    </message>
    <message>
        <source>Test</source>
        <translation>Test</translation>
    </message>
    <message>
        <source>Toggle between environments
Test (bug icon)
Prod (pepper icon)
This setting also toggles TARVIK_DEBUG variable</source>
        <translation>Zwischen Umgebungen umschalten
Test (Käfer-Symbol)
Prod (Paprika-Symbol)
Diese Einstellung schaltet auch die Variable TARVIK_DEBUG um</translation>
    </message>
</context>
<context>
    <name>ExceptionBox</name>
    <message>
        <source>Exception occurred</source>
        <translation>Ausnahme aufgetreten</translation>
    </message>
</context>
<context>
    <name>ExceptionDialog</name>
    <message>
        <source>Unknown</source>
        <translation>Unbekannt</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Fehler</translation>
    </message>
    <message>
        <source>Details</source>
        <translation>Einzelheiten</translation>
    </message>
    <message>
        <source>Show Block</source>
        <translation>Block zeigen</translation>
    </message>
    <message>
        <source>Show Log</source>
        <translation>Protokoll zeigen</translation>
    </message>
</context>
<context>
    <name>ExecuteState</name>
    <message>
        <source>Error</source>
        <translation>Fehler</translation>
    </message>
    <message>
        <source>Error - skipped</source>
        <translation>Fehler - übersprungen</translation>
    </message>
    <message>
        <source>Not executed</source>
        <translation>Nicht ausgeführt</translation>
    </message>
    <message>
        <source>Running</source>
        <translation>Läuft</translation>
    </message>
    <message>
        <source>Skipped</source>
        <translation>Übersprungen</translation>
    </message>
    <message>
        <source>Stopped</source>
        <translation>Gestoppt</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Erfolg</translation>
    </message>
    <message>
        <source>Unknown</source>
        <translation>Unbekannt</translation>
    </message>
</context>
<context>
    <name>ExecutionStatusWidget</name>
    <message>
        <source>0</source>
        <translation>0</translation>
    </message>
    <message>
        <source>Consumed Actions:</source>
        <translation>Verbrauchte Aktionen:</translation>
    </message>
    <message>
        <source>Consumed actions since the application was started. Resets when the application is closed.</source>
        <translation>Verbrauchte Aktionen seit dem Start der Anwendung. Wird beim Schließen der Anwendung zurückgesetzt.</translation>
    </message>
    <message>
        <source>Execution Status</source>
        <translation>Ausführungsstatus</translation>
    </message>
    <message>
        <source>Undefined</source>
        <translation>Undefiniert</translation>
    </message>
</context>
<context>
    <name>ExpandPreviewButton</name>
    <message>
        <source>Show full preview...</source>
        <translation>Vollständige Vorschau anzeigen...</translation>
    </message>
    <message>
        <source>Value Preview</source>
        <translation>Wertvorschau</translation>
    </message>
</context>
<context>
    <name>ExtractEmails</name>
    <message>
        <source>Folder</source>
        <translation>Ordner</translation>
    </message>
    <message>
        <source>Folder name cannot be empty</source>
        <translation>Der Ordnername darf nicht leer sein</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Der Variablenname darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>ExtractPDFAction</name>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>Input file must be provided!</source>
        <translation>Die Eingabedatei fehlt!</translation>
    </message>
    <message>
        <source>Search elements are required!</source>
        <translation>Die gesuchten Elemente fehlen!</translation>
    </message>
    <message>
        <source>Variable name is required!</source>
        <translation>Der Variablenname fehlt!</translation>
    </message>
</context>
<context>
    <name>FetchEmails</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Folder</source>
        <translation>Ordner</translation>
    </message>
    <message>
        <source>Folder cannot be empty</source>
        <translation>Der Ordner darf nicht leer sein</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Der Variablenname darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>field_name</name>
    <message>
        <source>Above</source>
        <translation>Über</translation>
    </message>
    <message>
        <source>Additional Message</source>
        <translation>Zusätzliche Nachricht</translation>
    </message>
    <message>
        <source>Additional Parameters</source>
        <translation>Zusätzliche Parameter</translation>
    </message>
    <message>
        <source>Area</source>
        <translation>Bereich</translation>
    </message>
    <message>
        <source>As Admin</source>
        <translation>Als Administrator</translation>
    </message>
    <message>
        <source>Assignment</source>
        <translation>Zuweisung</translation>
    </message>
    <message>
        <source>Authority URL</source>
        <translation>Authority-URL</translation>
    </message>
    <message>
        <source>Below</source>
        <translation>Unter</translation>
    </message>
    <message>
        <source>Boolean</source>
        <translation>Ja oder nein</translation>
    </message>
    <message>
        <source>Bottom offset</source>
        <translation>Versatz unten</translation>
    </message>
    <message>
        <source>Button</source>
        <translation>Schaltfläche</translation>
    </message>
    <message>
        <source>Channel ID</source>
        <translation>Kanal-ID</translation>
    </message>
    <message>
        <source>CheckBox</source>
        <translation>Kontrollkästchen</translation>
    </message>
    <message>
        <source>Class name</source>
        <translation>Klassenname</translation>
    </message>
    <message>
        <source>Class path</source>
        <translation>Klassenpfad</translation>
    </message>
    <message>
        <source>Clear before typing</source>
        <translation>Vor der Eingabe leeren</translation>
    </message>
    <message>
        <source>Clicks</source>
        <translation>Klicks</translation>
    </message>
    <message>
        <source>Clicks (mouse-only)</source>
        <translation>Klicks (nur Maus)</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>Client-ID</translation>
    </message>
    <message>
        <source>Clipboard</source>
        <translation>Zwischenablage</translation>
    </message>
    <message>
        <source>Code</source>
        <translation>Code</translation>
    </message>
    <message>
        <source>Collection Of Items variable</source>
        <translation>Variable mit der Liste</translation>
    </message>
    <message>
        <source>Command</source>
        <translation>Befehl</translation>
    </message>
    <message>
        <source>Comment</source>
        <translation>Kommentar</translation>
    </message>
    <message>
        <source>Condition</source>
        <translation>Bedingung</translation>
    </message>
    <message>
        <source>Config</source>
        <translation>Konfiguration</translation>
    </message>
    <message>
        <source>Current Item variable</source>
        <translation>Variable des aktuellen Elements</translation>
    </message>
    <message>
        <source>Custom JSON schema</source>
        <translation>Eigenes JSON-Schema</translation>
    </message>
    <message>
        <source>CustomBox</source>
        <translation>Eigene Box</translation>
    </message>
    <message>
        <source>Database</source>
        <translation>Datenbank</translation>
    </message>
    <message>
        <source>Decimal</source>
        <translation>Dezimaltrennzeichen</translation>
    </message>
    <message>
        <source>Decimal number</source>
        <translation>Dezimalzahl</translation>
    </message>
    <message>
        <source>Delimiter</source>
        <translation>Trennzeichen</translation>
    </message>
    <message>
        <source>Delivery</source>
        <translation>Zustellung</translation>
    </message>
    <message>
        <source>Destination Folder</source>
        <translation>Zielordner</translation>
    </message>
    <message>
        <source>Destination directory</source>
        <translation>Zielordner</translation>
    </message>
    <message>
        <source>Direction</source>
        <translation>Richtung</translation>
    </message>
    <message>
        <source>Disable SSL verification</source>
        <translation>SSL-Verifizierung deaktivieren</translation>
    </message>
    <message>
        <source>Document path</source>
        <translation>Dokumentpfad</translation>
    </message>
    <message>
        <source>Element index</source>
        <translation>Elementindex</translation>
    </message>
    <message>
        <source>Email Account</source>
        <translation>E-Mail-Konto</translation>
    </message>
    <message>
        <source>Email Account (SMTP)</source>
        <translation>E-Mail-Konto (SMTP)</translation>
    </message>
    <message>
        <source>Email Client</source>
        <translation>E-Mail-Client</translation>
    </message>
    <message>
        <source>Email Client Variable</source>
        <translation>Variable des E-Mail-Clients</translation>
    </message>
    <message>
        <source>Email Message</source>
        <translation>E-Mail-Nachricht</translation>
    </message>
    <message>
        <source>Email UUID</source>
        <translation>E-Mail-UUID</translation>
    </message>
    <message>
        <source>Email address</source>
        <translation>E-Mail-Adresse</translation>
    </message>
    <message>
        <source>Email server</source>
        <translation>E-Mail-Server</translation>
    </message>
    <message>
        <source>Encoding</source>
        <translation>Zeichenkodierung</translation>
    </message>
    <message>
        <source>Encrypt</source>
        <translation>Verschlüsseln</translation>
    </message>
    <message>
        <source>Expression</source>
        <translation>Ausdruck</translation>
    </message>
    <message>
        <source>Extract template</source>
        <translation>Extraktionsvorlage</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>File Path</source>
        <translation>Dateipfad</translation>
    </message>
    <message>
        <source>Filter by seen status</source>
        <translation>Nach Lesestatus filtern</translation>
    </message>
    <message>
        <source>Find method</source>
        <translation>Suchmethode</translation>
    </message>
    <message>
        <source>Folder</source>
        <translation>Ordner</translation>
    </message>
    <message>
        <source>Force</source>
        <translation>Erzwingen</translation>
    </message>
    <message>
        <source>From</source>
        <translation>Von</translation>
    </message>
    <message>
        <source>Height</source>
        <translation>Höhe</translation>
    </message>
    <message>
        <source>Icon</source>
        <translation>Symbol</translation>
    </message>
    <message>
        <source>Ignore length limit</source>
        <translation>Längenbegrenzung ignorieren</translation>
    </message>
    <message>
        <source>Ignore timeout exception</source>
        <translation>Weitermachen, wenn die Zeit abläuft</translation>
    </message>
    <message>
        <source>Image</source>
        <translation>Bild</translation>
    </message>
    <message>
        <source>Image File Path</source>
        <translation>Pfad der Bilddatei</translation>
    </message>
    <message>
        <source>Info</source>
        <translation>Info</translation>
    </message>
    <message>
        <source>Input</source>
        <translation>Eingabe</translation>
    </message>
    <message>
        <source>Input Values</source>
        <translation>Eingabewerte</translation>
    </message>
    <message>
        <source>Inside</source>
        <translation>Innerhalb</translation>
    </message>
    <message>
        <source>Instructions</source>
        <translation>Anweisungen</translation>
    </message>
    <message>
        <source>Integer</source>
        <translation>Ganze Zahl</translation>
    </message>
    <message>
        <source>Item Identifiers</source>
        <translation>Artikelkennungen</translation>
    </message>
    <message>
        <source>Iterator variable</source>
        <translation>Zählvariable</translation>
    </message>
    <message>
        <source>Keep alive</source>
        <translation>Keep-Alive</translation>
    </message>
    <message>
        <source>Key</source>
        <translation>Taste</translation>
    </message>
    <message>
        <source>Key after typing</source>
        <translation>Taste nach der Eingabe</translation>
    </message>
    <message>
        <source>Key modifiers</source>
        <translation>Zusatztasten</translation>
    </message>
    <message>
        <source>Label</source>
        <translation>Beschriftung</translation>
    </message>
    <message>
        <source>Language</source>
        <translation>Sprache</translation>
    </message>
    <message>
        <source>Left offset</source>
        <translation>Versatz links</translation>
    </message>
    <message>
        <source>Limit</source>
        <translation>Limit</translation>
    </message>
    <message>
        <source>Line Terminator</source>
        <translation>Zeilenende</translation>
    </message>
    <message>
        <source>Local Destination Path</source>
        <translation>Lokaler Zielpfad</translation>
    </message>
    <message>
        <source>Local File Path</source>
        <translation>Lokaler Dateipfad</translation>
    </message>
    <message>
        <source>Mark as seen</source>
        <translation>Als gelesen markieren</translation>
    </message>
    <message>
        <source>Max scrolls</source>
        <translation>Max. Scrollvorgänge</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
    <message>
        <source>No Verify</source>
        <translation>Keine Überprüfung</translation>
    </message>
    <message>
        <source>OAuth2</source>
        <translation>OAuth2</translation>
    </message>
    <message>
        <source>Offset X</source>
        <translation>Versatz X</translation>
    </message>
    <message>
        <source>Offset Y</source>
        <translation>Versatz Y</translation>
    </message>
    <message>
        <source>OnTheLeft</source>
        <translation>Links von</translation>
    </message>
    <message>
        <source>OnTheRight</source>
        <translation>Rechts von</translation>
    </message>
    <message>
        <source>Operation</source>
        <translation>Vorgang</translation>
    </message>
    <message>
        <source>Order Number Formats</source>
        <translation>Formate der Bestellnummer</translation>
    </message>
    <message>
        <source>Order Number Ignore Keywords</source>
        <translation>Ignorierte Schlüsselwörter der Bestellnummer</translation>
    </message>
    <message>
        <source>PDF File Path</source>
        <translation>Pfad der PDF-Datei</translation>
    </message>
    <message>
        <source>PDF File Path (input)</source>
        <translation>Pfad der PDF-Datei (Eingabe)</translation>
    </message>
    <message>
        <source>PDF File Path (output)</source>
        <translation>Pfad der PDF-Datei (Ausgabe)</translation>
    </message>
    <message>
        <source>Parameters</source>
        <translation>Parameter</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Passwort</translation>
    </message>
    <message>
        <source>Path to directory</source>
        <translation>Pfad zum Ordner</translation>
    </message>
    <message>
        <source>Path to file</source>
        <translation>Pfad zur Datei</translation>
    </message>
    <message>
        <source>Plain Login</source>
        <translation>Anmeldung im Klartext</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Preserve Ratio</source>
        <translation>Seitenverhältnis beibehalten</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Anweisung</translation>
    </message>
    <message>
        <source>Query</source>
        <translation>Abfrage</translation>
    </message>
    <message>
        <source>RadioButton</source>
        <translation>Optionsfeld</translation>
    </message>
    <message>
        <source>Recipients</source>
        <translation>Empfänger</translation>
    </message>
    <message>
        <source>Recursive</source>
        <translation>Rekursiv</translation>
    </message>
    <message>
        <source>Reference</source>
        <translation>Referenz</translation>
    </message>
    <message>
        <source>RegexText</source>
        <translation>Text nach Muster</translation>
    </message>
    <message>
        <source>Remote Destination Path</source>
        <translation>Entfernter Zielpfad</translation>
    </message>
    <message>
        <source>Remote File Path</source>
        <translation>Entfernter Dateipfad</translation>
    </message>
    <message>
        <source>Repeat type</source>
        <translation>Wiederholungsart</translation>
    </message>
    <message>
        <source>Report Subject</source>
        <translation>Betreff des Berichts</translation>
    </message>
    <message>
        <source>Require All Values</source>
        <translation>Alle Werte erforderlich</translation>
    </message>
    <message>
        <source>Required success</source>
        <translation>Erfolg erforderlich</translation>
    </message>
    <message>
        <source>Result is secret</source>
        <translation>Ergebnis ist geheim</translation>
    </message>
    <message>
        <source>Result type</source>
        <translation>Ergebnistyp</translation>
    </message>
    <message>
        <source>Right offset</source>
        <translation>Versatz rechts</translation>
    </message>
    <message>
        <source>Run Action</source>
        <translation>Aktion ausführen</translation>
    </message>
    <message>
        <source>Run as admin</source>
        <translation>Als Administrator ausführen</translation>
    </message>
    <message>
        <source>SQL Driver</source>
        <translation>SQL-Treiber</translation>
    </message>
    <message>
        <source>SQL Query</source>
        <translation>SQL-Abfrage</translation>
    </message>
    <message>
        <source>Save Client To Variable</source>
        <translation>Client in Variable speichern</translation>
    </message>
    <message>
        <source>Save Emails To Variable</source>
        <translation>E-Mails in Variable speichern</translation>
    </message>
    <message>
        <source>Save report to logs</source>
        <translation>Bericht in den Logs speichern</translation>
    </message>
    <message>
        <source>Save to variable</source>
        <translation>In Variable speichern</translation>
    </message>
    <message>
        <source>Save to variable (name)</source>
        <translation>In Variable speichern (Name)</translation>
    </message>
    <message>
        <source>Scenario File Path</source>
        <translation>Pfad der Szenariodatei</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Bildschirm</translation>
    </message>
    <message>
        <source>Search Alignment</source>
        <translation>Ausrichtung der Suche</translation>
    </message>
    <message>
        <source>Search Elements</source>
        <translation>Suchelemente</translation>
    </message>
    <message>
        <source>Search Object</source>
        <translation>Suchobjekt</translation>
    </message>
    <message>
        <source>Search object</source>
        <translation>Suchobjekt</translation>
    </message>
    <message>
        <source>Search same row</source>
        <translation>In derselben Zeile suchen</translation>
    </message>
    <message>
        <source>Secret</source>
        <translation>Geheimnis</translation>
    </message>
    <message>
        <source>Section ID</source>
        <translation>Abschnitts-ID</translation>
    </message>
    <message>
        <source>Section Title</source>
        <translation>Abschnittstitel</translation>
    </message>
    <message>
        <source>Section name</source>
        <translation>Abschnittsname</translation>
    </message>
    <message>
        <source>Send as HTML</source>
        <translation>Als HTML senden</translation>
    </message>
    <message>
        <source>Send from email</source>
        <translation>Von E-Mail-Adresse senden</translation>
    </message>
    <message>
        <source>Send image context</source>
        <translation>Bildkontext senden</translation>
    </message>
    <message>
        <source>Sender Name</source>
        <translation>Absendername</translation>
    </message>
    <message>
        <source>Sensitive Data</source>
        <translation>Sensible Daten</translation>
    </message>
    <message>
        <source>Sensitive data</source>
        <translation>Sensible Daten</translation>
    </message>
    <message>
        <source>Server</source>
        <translation>Server</translation>
    </message>
    <message>
        <source>Slack Token</source>
        <translation>Slack-Token</translation>
    </message>
    <message>
        <source>Sleep Time</source>
        <translation>Dauer der Pause</translation>
    </message>
    <message>
        <source>Sleep time</source>
        <translation>Dauer der Pause</translation>
    </message>
    <message>
        <source>Source Folder</source>
        <translation>Quellordner</translation>
    </message>
    <message>
        <source>Source Type</source>
        <translation>Quelltyp</translation>
    </message>
    <message>
        <source>Source file</source>
        <translation>Quelldatei</translation>
    </message>
    <message>
        <source>StartTLS</source>
        <translation>StartTLS</translation>
    </message>
    <message>
        <source>Strict</source>
        <translation>Exakt</translation>
    </message>
    <message>
        <source>String</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Subject</source>
        <translation>Betreff</translation>
    </message>
    <message>
        <source>Tarvik Cloud</source>
        <translation>Tarvik Cloud</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Text to type</source>
        <translation>Einzugebender Text</translation>
    </message>
    <message>
        <source>TextArea</source>
        <translation>Textbereich</translation>
    </message>
    <message>
        <source>Threshold</source>
        <translation>Schwellenwert</translation>
    </message>
    <message>
        <source>Timeout</source>
        <translation>Zeitlimit</translation>
    </message>
    <message>
        <source>Timeout between actions</source>
        <translation>Pause zwischen Aktionen</translation>
    </message>
    <message>
        <source>Times</source>
        <translation>Wiederholungen</translation>
    </message>
    <message>
        <source>Title</source>
        <translation>Titel</translation>
    </message>
    <message>
        <source>To</source>
        <translation>An</translation>
    </message>
    <message>
        <source>Top offset</source>
        <translation>Versatz oben</translation>
    </message>
    <message>
        <source>Transfer Type</source>
        <translation>Übertragungsart</translation>
    </message>
    <message>
        <source>Treat "Email server" as a service endpoint</source>
        <translation>"E-Mail-Server" als Dienstendpunkt behandeln</translation>
    </message>
    <message>
        <source>Trust Server Certificate</source>
        <translation>Serverzertifikat vertrauen</translation>
    </message>
    <message>
        <source>Trusted Connection</source>
        <translation>Vertrauenswürdige Verbindung</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
    <message>
        <source>Unencrypted</source>
        <translation>Unverschlüsselt</translation>
    </message>
    <message>
        <source>Use likely area</source>
        <translation>Wahrscheinlichen Bereich verwenden</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Benutzername</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Wert</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Variable</translation>
    </message>
    <message>
        <source>Variable name</source>
        <translation>Variablenname</translation>
    </message>
    <message>
        <source>Wait after</source>
        <translation>Warten nach</translation>
    </message>
    <message>
        <source>Wait before search object</source>
        <translation>Vor der Objektsuche warten</translation>
    </message>
    <message>
        <source>Wait between scrolls</source>
        <translation>Zwischen Scrollvorgängen warten</translation>
    </message>
    <message>
        <source>Webhook URL</source>
        <translation>Webhook-URL</translation>
    </message>
    <message>
        <source>Width</source>
        <translation>Breite</translation>
    </message>
    <message>
        <source>X</source>
        <translation>X</translation>
    </message>
    <message>
        <source>X max</source>
        <translation>X max</translation>
    </message>
    <message>
        <source>X min</source>
        <translation>X min</translation>
    </message>
    <message>
        <source>Y</source>
        <translation>Y</translation>
    </message>
    <message>
        <source>Y max</source>
        <translation>Y max</translation>
    </message>
    <message>
        <source>Y min</source>
        <translation>Y min</translation>
    </message>
    <message>
        <source>[IMAP] Basic Auth</source>
        <translation>[IMAP] Basisauthentifizierung</translation>
    </message>
    <message>
        <source>[IMAP] Exchange</source>
        <translation>[IMAP] Exchange</translation>
    </message>
    <message>
        <source>[IMAP] Outlook OAuth2</source>
        <translation>[IMAP] Outlook OAuth2</translation>
    </message>
    <message>
        <source>[SMTP] Basic Auth</source>
        <translation>[SMTP] Basisauthentifizierung</translation>
    </message>
    <message>
        <source>[SMTP] Exchange</source>
        <translation>[SMTP] Exchange</translation>
    </message>
    <message>
        <source>[SMTP] Outlook OAuth2</source>
        <translation>[SMTP] Outlook OAuth2</translation>
    </message>
</context>
<context>
    <name>FieldWidget</name>
    <message>
        <source>Leave without a value</source>
        <translation>Ohne Wert lassen</translation>
    </message>
    <message>
        <source>This is only a text. For the value of {variable}, click VAR.</source>
        <translation>Das ist nur ein Text. Für den Wert von {variable} klicken Sie auf VAR.</translation>
    </message>
    <message>
        <source>Use an expression with variables</source>
        <translation>Einen Ausdruck mit Variablen verwenden</translation>
    </message>
</context>
<context>
    <name>FileInputEdit</name>
    <message>
        <source>All Files</source>
        <translation>Alle Dateien</translation>
    </message>
    <message>
        <source>Navigate to file</source>
        <translation>Zur Datei navigieren</translation>
    </message>
    <message>
        <source>Select file</source>
        <translation>Datei auswählen</translation>
    </message>
</context>
<context>
    <name>FileSelector</name>
    <message>
        <source>All Files (*)</source>
        <translation>Alle Dateien (*)</translation>
    </message>
    <message>
        <source>Open File</source>
        <translation>Datei öffnen</translation>
    </message>
    <message>
        <source>Save File</source>
        <translation>Datei speichern</translation>
    </message>
    <message>
        <source>Select Directory</source>
        <translation>Verzeichnis auswählen</translation>
    </message>
    <message>
        <source>{name} Files (*.{ext})</source>
        <translation>{name}-Dateien (*.{ext})</translation>
    </message>
</context>
<context>
    <name>FilesWidget</name>
    <message>
        <source>(empty)</source>
        <translation>(leer)</translation>
    </message>
    <message>
        <source>Are you sure you want to delete '{}'?</source>
        <translation>Möchten Sie '{}' wirklich löschen?</translation>
    </message>
    <message>
        <source>Are you sure you want to delete all files in '{}'?</source>
        <translation>Möchten Sie wirklich alle Dateien in '{}' löschen?</translation>
    </message>
    <message>
        <source>Clear folder</source>
        <translation>Ordner leeren</translation>
    </message>
    <message>
        <source>Copy path</source>
        <translation>Pfad kopieren</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Delete all files in this folder</source>
        <translation>Alle Dateien in diesem Ordner löschen</translation>
    </message>
    <message>
        <source>Delete item</source>
        <translation>Element löschen</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Fehler</translation>
    </message>
    <message>
        <source>Failed to delete item: {}</source>
        <translation>Element konnte nicht gelöscht werden: {}</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Dateien</translation>
    </message>
    <message>
        <source>Not configured</source>
        <translation>Nicht konfiguriert</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>Öffnen</translation>
    </message>
    <message>
        <source>Open folder in file explorer</source>
        <translation>Ordner im Datei-Explorer öffnen</translation>
    </message>
    <message>
        <source>Refresh</source>
        <translation>Aktualisieren</translation>
    </message>
    <message>
        <source>Shared folder (RDP)</source>
        <translation>Freigegebener Ordner (RDP)</translation>
    </message>
    <message>
        <source>Temp (this session)</source>
        <translation>Temporär (diese Sitzung)</translation>
    </message>
    <message>
        <source>[Folder not accessible]</source>
        <translation>[Ordner nicht zugänglich]</translation>
    </message>
    <message>
        <source>[Permission denied]</source>
        <translation>[Zugriff verweigert]</translation>
    </message>
</context>
<context>
    <name>ForwardEmail</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Die Variable mit der E-Mail-Nachricht darf nicht leer sein</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
</context>
<context>
    <name>GenerateEditorAction</name>
    <message>
        <source>Actions</source>
        <translation>Aktionen</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Anweisung</translation>
    </message>
    <message>
        <source>Title</source>
        <translation>Titel</translation>
    </message>
</context>
<context>
    <name>GetAction</name>
    <message>
        <source>Nothing was found, so the variable '{}' is None.</source>
        <translation>Es wurde nichts gefunden, daher ist die Variable '{}' leer.</translation>
    </message>
    <message>
        <source>Set</source>
        <translation>Setzen</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Auf</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Der Variablenname ist leer!</translation>
    </message>
</context>
<context>
    <name>GetCommandResult</name>
    <message>
        <source>Raw output</source>
        <translation>Rohausgabe</translation>
    </message>
    <message>
        <source>Regex</source>
        <translation>Regulärer Ausdruck</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Visibility (bool)</source>
        <translation>Ist es sichtbar?</translation>
    </message>
</context>
<context>
    <name>GoToUrlAction</name>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
</context>
<context>
    <name>HideableStringWidget</name>
    <message>
        <source>Mark as secret</source>
        <translation>Als geheim markieren</translation>
    </message>
</context>
<context>
    <name>HourlyScheduleWidget</name>
    <message>
        <source>At:</source>
        <translation>Um:</translation>
    </message>
    <message>
        <source>Every hour at minute {minute}.</source>
        <translation>Jede Stunde zur Minute {minute}.</translation>
    </message>
    <message>
        <source>Every {hour} hours at minute {minute}.</source>
        <translation>Alle {hour} Stunden zur Minute {minute}.</translation>
    </message>
    <message>
        <source>Every:</source>
        <translation>Alle:</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Repeat every X hours.</source>
        <translation>Alle X Stunden wiederholen.</translation>
    </message>
    <message>
        <source>Run at minute M.</source>
        <translation>Zur Minute M ausführen.</translation>
    </message>
    <message>
        <source>hour(s)</source>
        <translation>Stunde(n)</translation>
    </message>
    <message>
        <source>minute</source>
        <translation>Minute</translation>
    </message>
</context>
<context>
    <name>ImageViewerWidget</name>
    <message>
        <source>Clear</source>
        <translation>Leeren</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>Bilddateien</translation>
    </message>
    <message>
        <source>Load from file</source>
        <translation>Aus Datei laden</translation>
    </message>
    <message>
        <source>Load image from file</source>
        <translation>Bild aus Datei laden</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>Bild öffnen</translation>
    </message>
</context>
<context>
    <name>ImportScenarioAction</name>
    <message>
        <source>Actions</source>
        <translation>Aktionen</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>No file selected</source>
        <translation>Keine Datei ausgewählt</translation>
    </message>
</context>
<context>
    <name>InputFormDialog</name>
    <message>
        <source>Input Form</source>
        <translation>Eingabeformular</translation>
    </message>
    <message>
        <source>Name</source>
        <translation>Name</translation>
    </message>
    <message>
        <source>Select Directory</source>
        <translation>Verzeichnis auswählen</translation>
    </message>
    <message>
        <source>Select File</source>
        <translation>Datei auswählen</translation>
    </message>
    <message>
        <source>Submit</source>
        <translation>Absenden</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Wert</translation>
    </message>
</context>
<context>
    <name>InsertionSlotWidget</name>
    <message>
        <source>Add an action from the list</source>
        <translation>Eine Aktion aus der Liste hinzufügen</translation>
    </message>
    <message>
        <source>Click to add an action here.</source>
        <translation>Klicken Sie hier, um eine Aktion hinzuzufügen.</translation>
    </message>
    <message>
        <source>Enter to submit, Shift+Enter for a new line (paste several lines to add multiple actions at once)</source>
        <translation>Enter zum Absenden, Shift+Enter für eine neue Zeile (fügen Sie mehrere Zeilen ein, um mehrere Aktionen auf einmal hinzuzufügen)</translation>
    </message>
    <message>
        <source>e.g. "Click the Login button"</source>
        <translation>z. B. "Auf die Schaltfläche Anmelden klicken"</translation>
    </message>
    <message>
        <source>e.g. "Open www.example.com"</source>
        <translation>z. B. "www.example.com öffnen"</translation>
    </message>
    <message>
        <source>⟳  Generating…</source>
        <translation>⟳  Wird generiert…</translation>
    </message>
</context>
<context>
    <name>InteractiveTableWidget</name>
    <message>
        <source>Add</source>
        <translation>Hinzufügen</translation>
    </message>
    <message>
        <source>Delete this row</source>
        <translation>Diese Zeile löschen</translation>
    </message>
    <message>
        <source>Field Name</source>
        <translation>Feldname</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>Variable Name</source>
        <translation>Variablenname</translation>
    </message>
    <message>
        <source>Key</source>
        <translation>Schlüssel</translation>
    </message>
    <message>
        <source>Default Value</source>
        <translation>Standardwert</translation>
    </message>
    <message>
        <source>Element</source>
        <translation>Element</translation>
    </message>
</context>
<context>
    <name>InvalidAction</name>
    <message>
        <source>Action not compatible with new version or an import error occured. Please remove this action and make a new one.</source>
        <translation>Aktion ist nicht mit der neuen Version kompatibel oder es ist ein Importfehler aufgetreten. Bitte entfernen Sie diese Aktion und erstellen Sie eine neue.</translation>
    </message>
    <message>
        <source>Invalid - {}</source>
        <translation>Ungültig - {}</translation>
    </message>
</context>
<context>
    <name>KeyboardDialog</name>
    <message>
        <source>Clear</source>
        <translation>Leeren</translation>
    </message>
    <message>
        <source>Current key combination:</source>
        <translation>Aktuelle Tastenkombination:</translation>
    </message>
    <message>
        <source>Often used key combinations:</source>
        <translation>Häufig verwendete Tastenkombinationen:</translation>
    </message>
    <message>
        <source>Select key combination</source>
        <translation>Tastenkombination auswählen</translation>
    </message>
    <message>
        <source>Select keys:</source>
        <translation>Tasten auswählen:</translation>
    </message>
</context>
<context>
    <name>KeyEdit</name>
    <message>
        <source>Push key combination</source>
        <translation>Tastenkombination drücken</translation>
    </message>
</context>
<context>
    <name>KeyShortcut</name>
    <message>
        <source>Key can not be None!</source>
        <translation>Wählen Sie eine Taste!</translation>
    </message>
    <message>
        <source>Press</source>
        <translation>Drücken</translation>
    </message>
</context>
<context>
    <name>KeyShortcutWidget</name>
    <message>
        <source>Select</source>
        <translation>Auswählen</translation>
    </message>
</context>
<context>
    <name>LLMCompactWidget</name>
    <message>
        <source>Apply</source>
        <translation>Übernehmen</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Leeren</translation>
    </message>
    <message>
        <source>Condition or Logic</source>
        <translation>Bedingung oder Logik</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopieren</translation>
    </message>
    <message>
        <source>Describe your condition or logic...</source>
        <translation>Beschreiben Sie Ihre Bedingung oder Logik...</translation>
    </message>
    <message>
        <source>Expression Generator</source>
        <translation>Ausdrucksgenerator</translation>
    </message>
    <message>
        <source>Generate</source>
        <translation>Generieren</translation>
    </message>
    <message>
        <source>Generated Expression</source>
        <translation>Generierter Ausdruck</translation>
    </message>
    <message>
        <source>Generated expression will appear here...</source>
        <translation>Der generierte Ausdruck wird hier angezeigt...</translation>
    </message>
    <message>
        <source>Generating...</source>
        <translation>Wird generiert...</translation>
    </message>
</context>
<context>
    <name>LocaleComboBox</name>
    <message>
        <source>Czech</source>
        <translation>Tschechisch</translation>
    </message>
    <message>
        <source>English</source>
        <translation>Englisch</translation>
    </message>
    <message>
        <source>German</source>
        <translation>Deutsch</translation>
    </message>
    <message>
        <source>None - can change with system</source>
        <translation>Keine - kann sich mit dem System ändern</translation>
    </message>
</context>
<context>
    <name>LogDetailView</name>
    <message>
        <source>Consumed Actions:</source>
        <translation>Verbrauchte Aktionen:</translation>
    </message>
    <message>
        <source>Created time:</source>
        <translation>Erstellungszeit:</translation>
    </message>
    <message>
        <source>Details</source>
        <translation>Details</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagramm</translation>
    </message>
    <message>
        <source>Duration:</source>
        <translation>Dauer:</translation>
    </message>
    <message>
        <source>End time:</source>
        <translation>Endzeit:</translation>
    </message>
    <message>
        <source>Execution Mode:</source>
        <translation>Ausführungsmodus:</translation>
    </message>
    <message>
        <source>Failed to load log</source>
        <translation>Log konnte nicht geladen werden</translation>
    </message>
    <message>
        <source>File location:</source>
        <translation>Dateispeicherort:</translation>
    </message>
    <message>
        <source>Generate Images</source>
        <translation>Bilder generieren</translation>
    </message>
    <message>
        <source>In logs</source>
        <translation>In Logs</translation>
    </message>
    <message>
        <source>In screenshots</source>
        <translation>In Screenshots</translation>
    </message>
    <message>
        <source>Level</source>
        <translation>Stufe</translation>
    </message>
    <message>
        <source>Loading actions</source>
        <translation>Aktionen werden geladen</translation>
    </message>
    <message>
        <source>Loading log records</source>
        <translation>Log-Einträge werden geladen</translation>
    </message>
    <message>
        <source>Loading run state</source>
        <translation>Zustand des Laufs wird geladen</translation>
    </message>
    <message>
        <source>Loading screenshots</source>
        <translation>Screenshots werden geladen</translation>
    </message>
    <message>
        <source>Loading log…</source>
        <translation>Log wird geladen…</translation>
    </message>
    <message>
        <source>Log Detail</source>
        <translation>Log-Detail</translation>
    </message>
    <message>
        <source>Logger</source>
        <translation>Logger</translation>
    </message>
    <message>
        <source>Logs</source>
        <translation>Logs</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
    <message>
        <source>Project</source>
        <translation>Projekt</translation>
    </message>
    <message>
        <source>Project File:</source>
        <translation>Projektdatei:</translation>
    </message>
    <message>
        <source>Scenario Name:</source>
        <translation>Szenario-Name:</translation>
    </message>
    <message>
        <source>Screenshots</source>
        <translation>Screenshots</translation>
    </message>
    <message>
        <source>Screenshots in this run's archive are already finalized. Regeneration from raw metadata is only available for Tarvik raw log directories.</source>
        <translation>Die Screenshots im Archiv dieses Laufs sind bereits finalisiert. Die Neugenerierung aus Rohmetadaten ist nur für Tarvik-Rohlog-Verzeichnisse verfügbar.</translation>
    </message>
    <message>
        <source>Show error</source>
        <translation>Fehler anzeigen</translation>
    </message>
    <message>
        <source>Status:</source>
        <translation>Status:</translation>
    </message>
    <message>
        <source>This log was created by a newer editor version ({version}) and may not display correctly.</source>
        <translation>Dieses Log wurde mit einer neueren Editor-Version ({version}) erstellt und wird möglicherweise nicht korrekt angezeigt.</translation>
    </message>
    <message>
        <source>Time</source>
        <translation>Zeit</translation>
    </message>
</context>
<context>
    <name>LogViewer</name>
    <message>
        <source>Failed to load logs from the selected directory:

{}

Please make sure you selected a valid run folder — typically named like 'run_**'.</source>
        <translation>Logs konnten nicht aus dem ausgewählten Verzeichnis geladen werden:

{}

Bitte stellen Sie sicher, dass Sie einen gültigen Ausführungsordner ausgewählt haben — üblicherweise benannt wie 'run_**'.</translation>
    </message>
    <message>
        <source>Log file not found</source>
        <translation>Log-Datei nicht gefunden</translation>
    </message>
    <message>
        <source>Log viewer</source>
        <translation>Log-Viewer</translation>
    </message>
    <message>
        <source>Select .zip file log</source>
        <translation>ZIP-Datei-Log auswählen</translation>
    </message>
    <message>
        <source>Select Run Directory</source>
        <translation>Ausführungsverzeichnis auswählen</translation>
    </message>
</context>
<context>
    <name>LoopOverAction</name>
    <message>
        <source>Current Index</source>
        <translation>Aktueller Index</translation>
    </message>
    <message>
        <source>For</source>
        <translation>Für</translation>
    </message>
    <message>
        <source>In</source>
        <translation>In</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Der Variablenname ist leer!</translation>
    </message>
</context>
<context>
    <name>LoopRepeatAction</name>
    <message>
        <source>Iterator var</source>
        <translation>Zählvariable</translation>
    </message>
    <message>
        <source>Times</source>
        <translation>Wiederholungen</translation>
    </message>
</context>
<context>
    <name>LoopWhileAction</name>
    <message>
        <source>Condition</source>
        <translation>Bedingung</translation>
    </message>
    <message>
        <source>Current Index</source>
        <translation>Aktueller Index</translation>
    </message>
    <message>
        <source>Repeat while</source>
        <translation>Wiederholen, solange</translation>
    </message>
    <message>
        <source>Repeat while (at least once)</source>
        <translation>Wiederholen, solange (mindestens einmal)</translation>
    </message>
</context>
<context>
    <name>LoopWhileRunTypeWidget</name>
    <message>
        <source>Repeat while condition is met</source>
        <translation>Wiederholen, solange die Bedingung erfüllt ist</translation>
    </message>
    <message>
        <source>Repeat while condition is met (Run at least once)</source>
        <translation>Wiederholen, solange die Bedingung erfüllt ist (mindestens einmal ausführen)</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>&amp;Edit</source>
        <translation>&amp;Bearbeiten</translation>
    </message>
    <message>
        <source>&amp;File</source>
        <translation>&amp;Datei</translation>
    </message>
    <message>
        <source>&amp;Help</source>
        <translation>&amp;Hilfe</translation>
    </message>
    <message>
        <source>&amp;Settings</source>
        <translation>Ein&amp;stellungen</translation>
    </message>
    <message>
        <source>&amp;Teach</source>
        <translation>An&amp;lernen</translation>
    </message>
    <message>
        <source>.zip log (editor)</source>
        <translation>.zip-Log (Editor)</translation>
    </message>
    <message>
        <source>AI text</source>
        <translation>KI-Text</translation>
    </message>
    <message>
        <source>About</source>
        <translation>Über</translation>
    </message>
    <message>
        <source>Another editor or program has changed the file '{}' since you opened or saved it here, the last time on {}.

Do you want to replace that version by yours, or keep both and save yours under another name?</source>
        <translation>Ein anderer Editor oder ein anderes Programm hat die Datei '{}' geändert, seit Sie sie hier geöffnet oder gespeichert haben, zuletzt am {}.

Möchten Sie jene Version durch Ihre ersetzen, oder beide behalten und Ihre unter einem anderen Namen speichern?</translation>
    </message>
    <message>
        <source>Application needs to restart to apply new configuration. Please restart the application</source>
        <translation>Die Anwendung muss neu gestartet werden, um die neue Konfiguration zu übernehmen. Bitte starten Sie die Anwendung neu</translation>
    </message>
    <message>
        <source>Are you sure you want to remove this action?</source>
        <translation>Möchten Sie diese Aktion wirklich entfernen?</translation>
    </message>
    <message>
        <source>Auto Mode</source>
        <translation>Automatikmodus</translation>
    </message>
    <message>
        <source>Backup File Found</source>
        <translation>Sicherungsdatei gefunden</translation>
    </message>
    <message>
        <source>Choose robot type</source>
        <translation>Robotertyp auswählen</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Leeren</translation>
    </message>
    <message>
        <source>Clear current detection and continue</source>
        <translation>Aktuelle Erkennung verwerfen und fortfahren</translation>
    </message>
    <message>
        <source>Closes the robot session</source>
        <translation>Schließt die Robotersitzung</translation>
    </message>
    <message>
        <source>Closing application</source>
        <translation>Anwendung wird geschlossen</translation>
    </message>
    <message>
        <source>Commands</source>
        <translation>Befehle</translation>
    </message>
    <message>
        <source>Connect</source>
        <translation>Verbinden</translation>
    </message>
    <message>
        <source>Ctrl+N</source>
        <translation>Ctrl+N</translation>
    </message>
    <message>
        <source>Ctrl+O</source>
        <translation>Ctrl+O</translation>
    </message>
    <message>
        <source>Ctrl+S</source>
        <translation>Ctrl+S</translation>
    </message>
    <message>
        <source>Ctrl+Shift+S</source>
        <translation>Ctrl+Shift+S</translation>
    </message>
    <message>
        <source>Ctrl+Shift+Z</source>
        <translation>Ctrl+Shift+Z</translation>
    </message>
    <message>
        <source>Ctrl+X</source>
        <translation>Ctrl+X</translation>
    </message>
    <message>
        <source>Ctrl+Z</source>
        <translation>Ctrl+Z</translation>
    </message>
    <message>
        <source>New loop</source>
        <translation>Neue Schleife</translation>
    </message>
    <message>
        <source>Dark</source>
        <translation>Dunkel</translation>
    </message>
    <message>
        <source>Desktop</source>
        <translation>Desktop</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagramm</translation>
    </message>
    <message>
        <source>Disconnect</source>
        <translation>Trennen</translation>
    </message>
    <message>
        <source>Shall the loop's variable get the first item of the list now?

Then you can build and try what happens to each item. The list must be there already, so run the blocks before the loop first.</source>
        <translation>Soll die Variable der Schleife jetzt das erste Element der Liste bekommen?

Dann können Sie bauen und ausprobieren, was mit jedem Element geschieht. Die Liste muss schon da sein; führen Sie also zuerst die Blöcke vor der Schleife aus.</translation>
    </message>
    <message>
        <source>Do you want to load the backup file?</source>
        <translation>Möchten Sie die Sicherungsdatei laden?</translation>
    </message>
    <message>
        <source>Do you want to save changes?</source>
        <translation>Möchten Sie die Änderungen speichern?</translation>
    </message>
    <message>
        <source>Edit Configuration</source>
        <translation>Konfiguration bearbeiten</translation>
    </message>
    <message>
        <source>En&amp;vironment</source>
        <translation>Um&amp;gebung</translation>
    </message>
    <message>
        <source>Enable scheduled auto execution</source>
        <translation>Geplante automatische Ausführung aktivieren</translation>
    </message>
    <message>
        <source>Environment</source>
        <translation>Umgebung</translation>
    </message>
    <message>
        <source>Export</source>
        <translation>Exportieren</translation>
    </message>
    <message>
        <source>Export as Python</source>
        <translation>Als Python exportieren</translation>
    </message>
    <message>
        <source>File changed</source>
        <translation>Datei geändert</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Dateien</translation>
    </message>
    <message>
        <source>Generate python code from current instruction list</source>
        <translation>Python-Code aus der aktuellen Befehlsliste generieren</translation>
    </message>
    <message>
        <source>Light</source>
        <translation>Hell</translation>
    </message>
    <message>
        <source>Load the backup and restore unsaved changes</source>
        <translation>Sicherung laden und ungespeicherte Änderungen wiederherstellen</translation>
    </message>
    <message>
        <source>Main Toolbar</source>
        <translation>Hauptsymbolleiste</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Manuell</translation>
    </message>
    <message>
        <source>New Project</source>
        <translation>Neues Projekt</translation>
    </message>
    <message>
        <source>Connecting to the robot...</source>
        <translation>Verbindung zum Roboter wird hergestellt...</translation>
    </message>
    <message>
        <source>No robot is currently open</source>
        <translation>Derzeit ist kein Roboter geöffnet</translation>
    </message>
    <message>
        <source>Notifications</source>
        <translation>Benachrichtigungen</translation>
    </message>
    <message>
        <source>Open Project</source>
        <translation>Projekt öffnen</translation>
    </message>
    <message>
        <source>Open Secure Vault</source>
        <translation>Sicheren Tresor öffnen</translation>
    </message>
    <message>
        <source>Open config folder</source>
        <translation>Konfigurationsordner öffnen</translation>
    </message>
    <message>
        <source>Open external log</source>
        <translation>Externen Log öffnen</translation>
    </message>
    <message>
        <source>Please stop the execution to enable schedule mode</source>
        <translation>Bitte stoppen Sie die Ausführung, um den Zeitplanmodus zu aktivieren</translation>
    </message>
    <message>
        <source>Profile: {profile_name}</source>
        <translation>Profil: {profile_name}</translation>
    </message>
    <message>
        <source>Projects</source>
        <translation>Projekte</translation>
    </message>
    <message>
        <source>Question</source>
        <translation>Frage</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Recent
runs</source>
        <translation>Letzte
Läufe</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>Wiederholen</translation>
    </message>
    <message>
        <source>Remove action</source>
        <translation>Aktion entfernen</translation>
    </message>
    <message>
        <source>Replace</source>
        <translation>Ersetzen</translation>
    </message>
    <message>
        <source>Restart required</source>
        <translation>Neustart erforderlich</translation>
    </message>
    <message>
        <source>Restore previous session</source>
        <translation>Vorherige Sitzung wiederherstellen</translation>
    </message>
    <message>
        <source>Robot</source>
        <translation>Roboter</translation>
    </message>
    <message>
        <source>Robot is already running do you want to close it and start a new one?</source>
        <translation>Der Roboter läuft bereits. Möchten Sie ihn schließen und einen neuen starten?</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Ausführen</translation>
    </message>
    <message>
        <source>Run selected or all commands</source>
        <translation>Ausgewählte oder alle Befehle ausführen</translation>
    </message>
    <message>
        <source>Runs</source>
        <translation>Läufe</translation>
    </message>
    <message>
        <source>Save Project</source>
        <translation>Projekt speichern</translation>
    </message>
    <message>
        <source>Save Project As</source>
        <translation>Projekt speichern unter</translation>
    </message>
    <message>
        <source>Save changes</source>
        <translation>Änderungen speichern</translation>
    </message>
    <message>
        <source>Save under another name...</source>
        <translation>Unter anderem Namen speichern...</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Geplant</translation>
    </message>
    <message>
        <source>Scheduled scenarios</source>
        <translation>Geplante Szenarien</translation>
    </message>
    <message>
        <source>Shift+E</source>
        <translation>Shift+E</translation>
    </message>
    <message>
        <source>Shift+R</source>
        <translation>Shift+R</translation>
    </message>
    <message>
        <source>Show Commands</source>
        <translation>Befehle anzeigen</translation>
    </message>
    <message>
        <source>Start with the last saved version</source>
        <translation>Mit der zuletzt gespeicherten Version beginnen</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Stopp</translation>
    </message>
    <message>
        <source>Stop execution</source>
        <translation>Ausführung stoppen</translation>
    </message>
    <message>
        <source>System</source>
        <translation>System</translation>
    </message>
    <message>
        <source>Tarvik</source>
        <translation>Tarvik</translation>
    </message>
    <message>
        <source>Tarvik Editor Report</source>
        <translation>Tarvik Editor-Bericht</translation>
    </message>
    <message>
        <source>Tarvik {}| Project: {}</source>
        <translation>Tarvik {}| Projekt: {}</translation>
    </message>
    <message>
        <source>Teach robot</source>
        <translation>Roboter anlernen</translation>
    </message>
    <message>
        <source>Teach robot on current screenshot</source>
        <translation>Roboter am aktuellen Screenshot anlernen</translation>
    </message>
    <message>
        <source>The project has unsaved changes. Do you want to save them?</source>
        <translation>Das Projekt hat ungespeicherte Änderungen. Möchten Sie diese speichern?</translation>
    </message>
    <message>
        <source>Theme</source>
        <translation>Design</translation>
    </message>
    <message>
        <source>There are unsaved changes. Are you sure you want to close the application without saving?</source>
        <translation>Es gibt ungespeicherte Änderungen. Möchten Sie die Anwendung wirklich ohne Speichern schließen?</translation>
    </message>
    <message>
        <source>To Clipboard</source>
        <translation>In die Zwischenablage</translation>
    </message>
    <message>
        <source>To File</source>
        <translation>In eine Datei</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>Rückgängig</translation>
    </message>
    <message>
        <source>Untitled</source>
        <translation>Unbenannt</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Variablen</translation>
    </message>
    <message>
        <source>Vault</source>
        <translation>Tresor</translation>
    </message>
    <message>
        <source>We found a file with unsaved changes from your last session. Do you want to restore it?</source>
        <translation>Wir haben eine Datei mit ungespeicherten Änderungen aus Ihrer letzten Sitzung gefunden. Möchten Sie diese wiederherstellen?</translation>
    </message>
    <message>
        <source>Web</source>
        <translation>Web</translation>
    </message>
    <message>
        <source>The robot is still working. Do you want to stop the run and disconnect?</source>
        <translation>Der Roboter arbeitet noch. Möchten Sie den Lauf anhalten und die Verbindung trennen?</translation>
    </message>
    <message>
        <source>Do you want to disconnect the robot?</source>
        <translation>Möchten Sie den Roboter trennen?</translation>
    </message>
    <message>
        <source>Your project has unsaved changes. Please save them before enabling schedule mode.</source>
        <translation>Ihr Projekt hat ungespeicherte Änderungen. Bitte speichern Sie diese, bevor Sie den Zeitplanmodus aktivieren.</translation>
    </message>
    <message>
        <source>log directory (core)</source>
        <translation>Log-Verzeichnis (Core)</translation>
    </message>
    <message>
        <source>{file} is not a valid log directory/file or is corrupted</source>
        <translation>{file} ist kein gültiges Log-Verzeichnis/keine gültige Log-Datei oder ist beschädigt</translation>
    </message>
    <message>
        <source>First apply or discard what you changed in the tab "AI text".</source>
        <translation>Übernehmen oder verwerfen Sie zuerst, was Sie auf der Registerkarte „KI-Text“ geändert haben.</translation>
    </message>
    <message>
        <source>In Auto Mode each scenario gets a robot of its own, so this one is disconnected first. Do you want to continue?</source>
        <translation>Im Automatikmodus bekommt jedes Szenario seinen eigenen Roboter. Deshalb wird dieser zuerst getrennt. Möchten Sie fortfahren?</translation>
    </message>
    <message>
        <source>Click on "Connect" to begin</source>
        <translation>Klicken Sie auf „Verbinden“, um zu beginnen</translation>
    </message>
</context>
<context>
    <name>Manual Dialog</name>
    <message>
        <source>Create {} action</source>
        <translation>Aktion {} erstellen</translation>
    </message>
</context>
<context>
    <name>ManualDialog</name>
    <message>
        <source>Shortcuts</source>
        <translation>Tastenkürzel</translation>
    </message>
    <message>
        <source>Tarvik Manual</source>
        <translation>Tarvik-Handbuch</translation>
    </message>
</context>
<context>
    <name>ManualScheduleWidget</name>
    <message>
        <source>Enter a standard cron expression:</source>
        <translation>Geben Sie einen Standard-Cron-Ausdruck ein:</translation>
    </message>
    <message>
        <source>Enter your manual schedule (cron expression or description).</source>
        <translation>Geben Sie Ihren manuellen Zeitplan ein (Cron-Ausdruck oder Beschreibung).</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>No manual schedule provided.</source>
        <translation>Kein manueller Zeitplan angegeben.</translation>
    </message>
    <message>
        <source>Schedule according to cron expression.</source>
        <translation>Planung gemäß Cron-Ausdruck.</translation>
    </message>
</context>
<context>
    <name>MinutelyScheduleWidget</name>
    <message>
        <source>Every minute.</source>
        <translation>Jede Minute.</translation>
    </message>
    <message>
        <source>Every {} minutes.</source>
        <translation>Alle {} Minuten.</translation>
    </message>
    <message>
        <source>Every:</source>
        <translation>Alle:</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Repeat every X minutes.</source>
        <translation>Alle X Minuten wiederholen.</translation>
    </message>
    <message>
        <source>minute(s)</source>
        <translation>Minute(n)</translation>
    </message>
</context>
<context>
    <name>MissingVaultKeysDialog</name>
    <message>
        <source>Close without creating keys — a run that needs them asks for them first</source>
        <translation>Schließen, ohne Schlüssel zu erstellen — ein Lauf, der sie braucht, fragt zuerst danach</translation>
    </message>
    <message>
        <source>Create all empty</source>
        <translation>Alle leer erstellen</translation>
    </message>
    <message>
        <source>Create all missing keys with an empty value — fill them in via the Vault dialog</source>
        <translation>Alle fehlenden Schlüssel mit leerem Wert erstellen — füllen Sie sie über den Tresor-Dialog aus</translation>
    </message>
    <message>
        <source>Import Vault</source>
        <translation>Tresor importieren</translation>
    </message>
    <message>
        <source>Import from .vault</source>
        <translation>Aus .vault importieren</translation>
    </message>
    <message>
        <source>Key name</source>
        <translation>Schlüsselname</translation>
    </message>
    <message>
        <source>Load key names from a .vault file and create them with empty values</source>
        <translation>Schlüsselnamen aus einer .vault-Datei laden und mit leeren Werten erstellen</translation>
    </message>
    <message>
        <source>Missing Vault Secrets</source>
        <translation>Fehlende Tresor-Geheimnisse</translation>
    </message>
    <message>
        <source>Skip</source>
        <translation>Überspringen</translation>
    </message>
    <message>
        <source>This project references &lt;b&gt;{count}&lt;/b&gt; vault secret(s) that are not present in your local vault. Add the missing keys below before running the project.</source>
        <translation>Dieses Projekt verweist auf &lt;b&gt;{count}&lt;/b&gt; Tresor-Geheimnis(se), die in Ihrem lokalen Tresor nicht vorhanden sind. Fügen Sie die fehlenden Schlüssel unten hinzu, bevor Sie das Projekt ausführen.</translation>
    </message>
</context>
<context>
    <name>MonthlyScheduleWidget</name>
    <message>
        <source>April</source>
        <translation>April</translation>
    </message>
    <message>
        <source>August</source>
        <translation>August</translation>
    </message>
    <message>
        <source>Day of month.</source>
        <translation>Tag des Monats.</translation>
    </message>
    <message>
        <source>Day of month:</source>
        <translation>Tag des Monats:</translation>
    </message>
    <message>
        <source>December</source>
        <translation>Dezember</translation>
    </message>
    <message>
        <source>Every month on day {day} at {hour:02d}:{minute:02d}.</source>
        <translation>Jeden Monat am {day}. um {hour:02d}:{minute:02d}.</translation>
    </message>
    <message>
        <source>February</source>
        <translation>Februar</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>In {months} on day {day} at {hour:02d}:{minute:02d}.</source>
        <translation>Im {months} am {day}. um {hour:02d}:{minute:02d}.</translation>
    </message>
    <message>
        <source>January</source>
        <translation>Januar</translation>
    </message>
    <message>
        <source>July</source>
        <translation>Juli</translation>
    </message>
    <message>
        <source>June</source>
        <translation>Juni</translation>
    </message>
    <message>
        <source>March</source>
        <translation>März</translation>
    </message>
    <message>
        <source>May</source>
        <translation>Mai</translation>
    </message>
    <message>
        <source>November</source>
        <translation>November</translation>
    </message>
    <message>
        <source>October</source>
        <translation>Oktober</translation>
    </message>
    <message>
        <source>Run on Months</source>
        <translation>In Monaten ausführen</translation>
    </message>
    <message>
        <source>September</source>
        <translation>September</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Startzeit:</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Zeit für die Ausführung der Aufgabe.</translation>
    </message>
</context>
<context>
    <name>MouseMoveAction</name>
    <message>
        <source>To</source>
        <translation>Zu</translation>
    </message>
</context>
<context>
    <name>MoveEmail</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Destination</source>
        <translation>Ziel</translation>
    </message>
    <message>
        <source>Destination Folder cannot be empty</source>
        <translation>Der Zielordner darf nicht leer sein</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Die Variable mit der E-Mail-Nachricht darf nicht leer sein</translation>
    </message>
    <message>
        <source>Email UUID cannot be empty</source>
        <translation>Die UUID der E-Mail darf nicht leer sein</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Quelle</translation>
    </message>
    <message>
        <source>Source Folder cannot be empty</source>
        <translation>Der Quellordner darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>MoveFileAction</name>
    <message>
        <source>Dest</source>
        <translation>Ziel</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Quelle</translation>
    </message>
</context>
<context>
    <name>NotificationListWidget</name>
    <message>
        <source>Clean notifications</source>
        <translation>Benachrichtigungen bereinigen</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
    <message>
        <source>Notifications</source>
        <translation>Benachrichtigungen</translation>
    </message>
    <message>
        <source>Preview Report</source>
        <translation>Berichtsvorschau</translation>
    </message>
    <message>
        <source>Render the notification list as HTML email report</source>
        <translation>Die Benachrichtigungsliste als HTML-E-Mail-Bericht rendern</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
</context>
<context>
    <name>NotifierMessageAction</name>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
    <message>
        <source>Message cannot be empty</source>
        <translation>Die Nachricht darf nicht leer sein</translation>
    </message>
    <message>
        <source>Section</source>
        <translation>Abschnitt</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
</context>
<context>
    <name>NotifierSendReportAction</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Recipients</source>
        <translation>Empfänger</translation>
    </message>
    <message>
        <source>Subject</source>
        <translation>Betreff</translation>
    </message>
</context>
<context>
    <name>OpenFolderAction</name>
    <message>
        <source>Dir</source>
        <translation>Verzeichnis</translation>
    </message>
</context>
<context>
    <name>ProcessInvoiceAction</name>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>PDF file path is required</source>
        <translation>Der Pfad der PDF-Datei fehlt</translation>
    </message>
    <message>
        <source>Variable name is required</source>
        <translation>Der Variablenname fehlt</translation>
    </message>
</context>
<context>
    <name>ProjectView</name>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;Select a project from the recent files list&lt;/span&gt;&lt;/p&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;or create a new project to get started.&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;Wählen Sie ein Projekt aus der Liste der letzten Dateien&lt;/span&gt;&lt;/p&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;oder erstellen Sie ein neues Projekt, um zu beginnen.&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Project Details&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Projektdetails&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Recent Files&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Letzte Dateien&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>New Project</source>
        <translation>Neues Projekt</translation>
    </message>
    <message>
        <source>Open Project</source>
        <translation>Projekt öffnen</translation>
    </message>
    <message>
        <source>Projects</source>
        <translation>Projekte</translation>
    </message>
    <message>
        <source>Refresh recent files list</source>
        <translation>Liste der letzten Dateien aktualisieren</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Neu laden</translation>
    </message>
</context>
<context>
    <name>PromptEditor</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>0/2048</source>
        <translation>0/2048</translation>
    </message>
    <message>
        <source>1. Open chrome.exe at location....
2. Type url 'https://www.example.com'
3. Type text 'example.com', press Enter
4. …</source>
        <translation>1. Öffne chrome.exe am Speicherort....
2. Gib die URL ein: 'https://www.example.com'
3. Gib den Text ein: 'example.com', drücke Enter
4. …</translation>
    </message>
    <message>
        <source>Clear prompt</source>
        <translation>Prompt löschen</translation>
    </message>
</context>
<context>
    <name>PythonCodeEditor</name>
    <message>
        <source>Load File</source>
        <translation>Datei laden</translation>
    </message>
    <message>
        <source>Open File</source>
        <translation>Datei öffnen</translation>
    </message>
    <message>
        <source>Reset to default</source>
        <translation>Auf Standard zurücksetzen</translation>
    </message>
</context>
<context>
    <name>PythonTypeNames</name>
    <message>
        <source>Decimal</source>
        <translation>Dezimalzahl</translation>
    </message>
    <message>
        <source>NoneType</source>
        <translation>Nichts</translation>
    </message>
    <message>
        <source>bool</source>
        <translation>boolescher Wert</translation>
    </message>
    <message>
        <source>dict</source>
        <translation>Schlüssel-Wert</translation>
    </message>
    <message>
        <source>float</source>
        <translation>Dezimalzahl</translation>
    </message>
    <message>
        <source>int</source>
        <translation>Ganzzahl</translation>
    </message>
    <message>
        <source>list</source>
        <translation>Liste</translation>
    </message>
    <message>
        <source>str</source>
        <translation>Text</translation>
    </message>
</context>
<context>
    <name>RDPGetFileFromMachine</name>
    <message>
        <source>No local directory selected.</source>
        <translation>Kein lokales Verzeichnis ausgewählt.</translation>
    </message>
    <message>
        <source>No remote file selected.</source>
        <translation>Keine entfernte Datei ausgewählt.</translation>
    </message>
</context>
<context>
    <name>RDPOpenUrl</name>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
</context>
<context>
    <name>RDPTransferToMachine</name>
    <message>
        <source>Local shared folder is not set!</source>
        <translation>Lokaler freigegebener Ordner ist nicht festgelegt!</translation>
    </message>
    <message>
        <source>No local file selected.</source>
        <translation>Keine lokale Datei ausgewählt.</translation>
    </message>
    <message>
        <source>No remote directory selected.</source>
        <translation>Kein entferntes Verzeichnis ausgewählt.</translation>
    </message>
    <message>
        <source>Remote shared folder is not set!</source>
        <translation>Entfernter freigegebener Ordner ist nicht festgelegt!</translation>
    </message>
    <message>
        <source>Robot instance is not a RDP Robot!</source>
        <translation>Die Roboterinstanz ist kein RDP-Roboter!</translation>
    </message>
    <message>
        <source>Unknown transfer type!</source>
        <translation>Unbekannter Übertragungstyp!</translation>
    </message>
</context>
<context>
    <name>RecentRunsWidget</name>
    <message>
        <source>Recent Runs</source>
        <translation>Letzte Läufe</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Neu laden</translation>
    </message>
    <message>
        <source>Reload Runs</source>
        <translation>Läufe neu laden</translation>
    </message>
    <message>
        <source>Runs</source>
        <translation>Läufe</translation>
    </message>
</context>
<context>
    <name>RemoveFileAction</name>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>There is no path of what to remove.</source>
        <translation>Es ist nicht angegeben, was entfernt werden soll.</translation>
    </message>
</context>
<context>
    <name>ReportLanguage</name>
    <message>
        <source>Czech</source>
        <translation>Tschechisch</translation>
    </message>
    <message>
        <source>English</source>
        <translation>Englisch</translation>
    </message>
    <message>
        <source>German</source>
        <translation>Deutsch</translation>
    </message>
    <message>
        <source>Slovak</source>
        <translation>Slowakisch</translation>
    </message>
</context>
<context>
    <name>ReportPreviewDialog</name>
    <message>
        <source>Failed to render report preview: {0}</source>
        <translation>Berichtsvorschau konnte nicht gerendert werden: {0}</translation>
    </message>
    <message>
        <source>HTML preview</source>
        <translation>HTML-Vorschau</translation>
    </message>
    <message>
        <source>No notifications yet. Run the scenario or add 'Add Message' actions to see the report here.</source>
        <translation>Noch keine Benachrichtigungen. Führen Sie das Szenario aus oder fügen Sie 'Add Message'-Aktionen hinzu, um den Bericht hier zu sehen.</translation>
    </message>
    <message>
        <source>Open in browser</source>
        <translation>Im Browser öffnen</translation>
    </message>
    <message>
        <source>Plain text</source>
        <translation>Klartext</translation>
    </message>
    <message>
        <source>Report Preview</source>
        <translation>Berichtsvorschau</translation>
    </message>
    <message>
        <source>Save the HTML report to a temp file and open it in your default browser (useful for copying / printing).</source>
        <translation>Den HTML-Bericht in einer temporären Datei speichern und im Standardbrowser öffnen (nützlich zum Kopieren / Drucken).</translation>
    </message>
    <message>
        <source>{total} messages in {sections} sections</source>
        <translation>{total} Nachrichten in {sections} Abschnitten</translation>
    </message>
</context>
<context>
    <name>RightClick</name>
    <message>
        <source>On</source>
        <translation>Auf</translation>
    </message>
</context>
<context>
    <name>RunDataModel</name>
    <message>
        <source>Project Name</source>
        <translation>Projektname</translation>
    </message>
    <message>
        <source>Timestamp</source>
        <translation>Zeitstempel</translation>
    </message>
</context>
<context>
    <name>RunDetailWidget</name>
    <message>
        <source>No selected run data</source>
        <translation>Keine ausgewählten Ausführungsdaten</translation>
    </message>
    <message>
        <source>Run Details</source>
        <translation>Lauf-Details</translation>
    </message>
    <message>
        <source>This scenario is scheduled to be run at</source>
        <translation>Dieses Szenario ist zur Ausführung geplant um</translation>
    </message>
</context>
<context>
    <name>RunsDataModel</name>
    <message>
        <source>Execution Mode</source>
        <translation>Ausführungsmodus</translation>
    </message>
    <message>
        <source>Status</source>
        <translation>Status</translation>
    </message>
</context>
<context>
    <name>ScenarioEndStatus</name>
    <message>
        <source>Cancelled</source>
        <translation>Abgebrochen</translation>
    </message>
    <message>
        <source>Cancelled - Force quit</source>
        <translation>Abgebrochen - Beenden erzwungen</translation>
    </message>
    <message>
        <source>Corrupted</source>
        <translation>Beschädigt</translation>
    </message>
    <message>
        <source>Failure</source>
        <translation>Fehlschlag</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Erfolg</translation>
    </message>
    <message>
        <source>Success - retried after exception</source>
        <translation>Erfolg - nach Ausnahme erneut versucht</translation>
    </message>
</context>
<context>
    <name>ScenarioExecutionMode</name>
    <message>
        <source>Manual</source>
        <translation>Manuell</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Geplant</translation>
    </message>
</context>
<context>
    <name>ScenarioPromptWidget</name>
    <message>
        <source> actions</source>
        <translation> Aktionen</translation>
    </message>
    <message>
        <source> s</source>
        <translation> s</translation>
    </message>
    <message>
        <source>+{0} new</source>
        <translation>+{0} neu</translation>
    </message>
    <message>
        <source>AI unavailable — click "Connect" first.</source>
        <translation>KI nicht verfügbar — klicken Sie zuerst auf „Verbinden“.</translation>
    </message>
    <message>
        <source>All</source>
        <translation>Alle</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Übernehmen</translation>
    </message>
    <message>
        <source>Auto delay:</source>
        <translation>Automatische Verzögerung:</translation>
    </message>
    <message>
        <source>Auto mode</source>
        <translation>Automatikmodus</translation>
    </message>
    <message>
        <source>Auto-focus</source>
        <translation>Automatischer Fokus</translation>
    </message>
    <message>
        <source>Automatically sync and apply changes without clicking buttons.</source>
        <translation>Änderungen automatisch synchronisieren und übernehmen, ohne auf Schaltflächen zu klicken.</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Context:</source>
        <translation>Kontext:</translation>
    </message>
    <message>
        <source>Debug</source>
        <translation>Debug</translation>
    </message>
    <message>
        <source>Debug log…</source>
        <translation>Debug-Log…</translation>
    </message>
    <message>
        <source>Delay before auto-sync triggers</source>
        <translation>Verzögerung vor der automatischen Synchronisierung</translation>
    </message>
    <message>
        <source>Discard</source>
        <translation>Verwerfen</translation>
    </message>
    <message>
        <source>Discard text changes</source>
        <translation>Textänderungen verwerfen</translation>
    </message>
    <message>
        <source>Discard tree changes</source>
        <translation>Baumänderungen verwerfen</translation>
    </message>
    <message>
        <source>Display preferences and AI options</source>
        <translation>Anzeigeeinstellungen und KI-Optionen</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Fehler: {}</translation>
    </message>
    <message>
        <source>Execute the whole scenario from the start</source>
        <translation>Das ganze Szenario von Anfang an ausführen</translation>
    </message>
    <message>
        <source>Fetch descriptions</source>
        <translation>Beschreibungen abrufen</translation>
    </message>
    <message>
        <source>Highlight which actions are included in the AI context window.</source>
        <translation>Hervorheben, welche Aktionen im Kontextfenster der KI enthalten sind.</translation>
    </message>
    <message>
        <source>Inspector</source>
        <translation>Inspektor</translation>
    </message>
    <message>
        <source>No changes</source>
        <translation>Keine Änderungen</translation>
    </message>
    <message>
        <source>Preview changes</source>
        <translation>Vorschau anzeigen</translation>
    </message>
    <message>
        <source>Preview: {0} — Apply / Discard</source>
        <translation>Vorschau: {0} — Übernehmen / Verwerfen</translation>
    </message>
    <message>
        <source>Processing…</source>
        <translation>Wird verarbeitet…</translation>
    </message>
    <message>
        <source>Render low-level technical detail under each action.</source>
        <translation>Technische Details unter jeder Aktion anzeigen.</translation>
    </message>
    <message>
        <source>Run all</source>
        <translation>Alle ausführen</translation>
    </message>
    <message>
        <source>Send only the changed sections to the AI instead of the whole scenario.</source>
        <translation>Nur die geänderten Abschnitte statt des ganzen Szenarios an die KI senden.</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Einstellungen</translation>
    </message>
    <message>
        <source>Show context</source>
        <translation>Kontext anzeigen</translation>
    </message>
    <message>
        <source>Show details</source>
        <translation>Details anzeigen</translation>
    </message>
    <message>
        <source>Show or hide the side panel with the selected action's details</source>
        <translation>Seitenleiste mit den Details der ausgewählten Aktion ein- oder ausblenden</translation>
    </message>
    <message>
        <source>Sync from tree</source>
        <translation>Aus Baum synchronisieren</translation>
    </message>
    <message>
        <source>Text edited — auto-send in {0}s…</source>
        <translation>Text bearbeitet — automatisches Senden in {0}s…</translation>
    </message>
    <message>
        <source>Text edited — preview or discard.</source>
        <translation>Text bearbeitet — Vorschau anzeigen oder verwerfen.</translation>
    </message>
    <message>
        <source>The AI returned no changes to apply.</source>
        <translation>Die KI hat keine anzuwendenden Änderungen zurückgegeben.</translation>
    </message>
    <message>
        <source>The AI service described no action. The log tells why.</source>
        <translation>Der KI-Dienst hat keine Aktion beschrieben. Das Protokoll nennt den Grund.</translation>
    </message>
    <message>
        <source>Tree changed — auto-sync in {0}s…</source>
        <translation>Baum geändert — automatische Synchronisierung in {0}s…</translation>
    </message>
    <message>
        <source>Tree changed — sync or discard.</source>
        <translation>Baum geändert — synchronisieren oder verwerfen.</translation>
    </message>
    <message>
        <source>~{0} updated</source>
        <translation>~{0} aktualisiert</translation>
    </message>
    <message>
        <source>−{0} deleted</source>
        <translation>−{0} gelöscht</translation>
    </message>
</context>
<context>
    <name>ScenarioRunStatus</name>
    <message>
        <source>Completed</source>
        <translation>Abgeschlossen</translation>
    </message>
    <message>
        <source>Failed</source>
        <translation>Fehlgeschlagen</translation>
    </message>
    <message>
        <source>Pending</source>
        <translation>Ausstehend</translation>
    </message>
    <message>
        <source>Running</source>
        <translation>Läuft</translation>
    </message>
    <message>
        <source>Scenario failed</source>
        <translation>Szenario fehlgeschlagen</translation>
    </message>
    <message>
        <source>Scenario is pending to run. It will be executed as soon as possible</source>
        <translation>Das Szenario wartet auf die Ausführung. Es wird so bald wie möglich ausgeführt</translation>
    </message>
    <message>
        <source>Scenario is running</source>
        <translation>Szenario läuft</translation>
    </message>
    <message>
        <source>Scenario is scheduled to run</source>
        <translation>Szenario ist zur Ausführung geplant</translation>
    </message>
    <message>
        <source>Scenario was completed successfully</source>
        <translation>Szenario wurde erfolgreich abgeschlossen</translation>
    </message>
    <message>
        <source>Scenario was skipped because the same scenario is already running</source>
        <translation>Das Szenario wurde übersprungen, weil dasselbe Szenario bereits läuft</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Geplant</translation>
    </message>
    <message>
        <source>Skipped</source>
        <translation>Übersprungen</translation>
    </message>
    <message>
        <source>Stopping...</source>
        <translation>Wird angehalten...</translation>
    </message>
    <message>
        <source>Stopped</source>
        <translation>Angehalten</translation>
    </message>
    <message>
        <source>The present block is brought to an end</source>
        <translation>Der aktuelle Block wird zu Ende gebracht</translation>
    </message>
    <message>
        <source>The user has stopped the scenario</source>
        <translation>Der Benutzer hat das Szenario angehalten</translation>
    </message>
</context>
<context>
    <name>ScenarioSettingsDialog</name>
    <message>
        <source>Active:</source>
        <translation>Aktiv:</translation>
    </message>
    <message>
        <source>Animation Timeout</source>
        <translation>Zeitlimit für Animationen</translation>
    </message>
    <message>
        <source>Daily</source>
        <translation>Täglich</translation>
    </message>
    <message>
        <source>Date and time format</source>
        <translation>Datums- und Uhrzeitformat</translation>
    </message>
    <message>
        <source>Date format</source>
        <translation>Datumsformat</translation>
    </message>
    <message>
        <source>Decimal format</source>
        <translation>Format der Dezimalzahlen</translation>
    </message>
    <message>
        <source>Enable automatic execution of this scenario based on schedule</source>
        <translation>Automatische Ausführung dieses Szenarios nach Zeitplan aktivieren</translation>
    </message>
    <message>
        <source>Error: This computer has no run profile '{}'. Select another one to be able to schedule this scenario!</source>
        <translation>Fehler: Dieser Computer hat kein Ausführungsprofil '{}'. Wählen Sie ein anderes, um dieses Szenario zu planen!</translation>
    </message>
    <message>
        <source>Error: You have to select a run profile to be able to schedule this scenario!</source>
        <translation>Fehler: Sie müssen ein Ausführungsprofil auswählen, um dieses Szenario planen zu können!</translation>
    </message>
    <message>
        <source>Execution</source>
        <translation>Ausführung</translation>
    </message>
    <message>
        <source>Find Timeout</source>
        <translation>Zeitlimit für die Suche</translation>
    </message>
    <message>
        <source>Hourly</source>
        <translation>Stündlich</translation>
    </message>
    <message>
        <source>Invalid settings. Please correct the following errors:
{}</source>
        <translation>Ungültige Einstellungen. Bitte korrigieren Sie die folgenden Fehler:
{}</translation>
    </message>
    <message>
        <source>Locale Name</source>
        <translation>Sprachregion</translation>
    </message>
    <message>
        <source>Localization</source>
        <translation>Lokalisierung</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Manuell</translation>
    </message>
    <message>
        <source>Minutely</source>
        <translation>Alle paar Minuten</translation>
    </message>
    <message>
        <source>Monthly</source>
        <translation>Monatlich</translation>
    </message>
    <message>
        <source>Profile:</source>
        <translation>Profil:</translation>
    </message>
    <message>
        <source>Run automatically according to schedule</source>
        <translation>Automatisch nach Zeitplan ausführen</translation>
    </message>
    <message>
        <source>Scenario Settings</source>
        <translation>Szenario-Einstellungen</translation>
    </message>
    <message>
        <source>Schedule description will appear here.</source>
        <translation>Die Zeitplanbeschreibung wird hier angezeigt.</translation>
    </message>
    <message>
        <source>Schedule type:</source>
        <translation>Zeitplantyp:</translation>
    </message>
    <message>
        <source>Scheduling</source>
        <translation>Zeitplanung</translation>
    </message>
    <message>
        <source>Select profile to use for running this scenario</source>
        <translation>Profil für die Ausführung dieses Szenarios auswählen</translation>
    </message>
    <message>
        <source>Time zone:</source>
        <translation>Zeitzone:</translation>
    </message>
    <message>
        <source>Weekly</source>
        <translation>Wöchentlich</translation>
    </message>
</context>
<context>
    <name>ScopedAIPromptDialog</name>
    <message>
        <source>AI Prompt — {n} action(s) selected</source>
        <translation>KI-Prompt — {n} Aktion(en) ausgewählt</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Abbrechen</translation>
    </message>
    <message>
        <source>Describe what to change in the selected action(s):</source>
        <translation>Beschreiben Sie, was in den ausgewählten Aktion(en) geändert werden soll:</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Fehler: {}</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>Senden</translation>
    </message>
    <message>
        <source>e.g. Change the typed text to 'hello world'</source>
        <translation>z. B. Ändere den eingegebenen Text in 'hello world'</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Anhalten</translation>
    </message>
    <message>
        <source>Processing…</source>
        <translation>Wird bearbeitet…</translation>
    </message>
</context>
<context>
    <name>ScreenElementView</name>
    <message>
        <source>Reset Offset</source>
        <translation>Versatz zurücksetzen</translation>
    </message>
</context>
<context>
    <name>ScreenFrame</name>
    <message>
        <source>Add New Box</source>
        <translation>Neue Box hinzufügen</translation>
    </message>
    <message>
        <source>Clear Elements</source>
        <translation>Elemente löschen</translation>
    </message>
    <message>
        <source>Disable remote control</source>
        <translation>Fernsteuerung deaktivieren</translation>
    </message>
    <message>
        <source>Enable live control</source>
        <translation>Live-Steuerung aktivieren</translation>
    </message>
    <message>
        <source>Enable remote control</source>
        <translation>Fernsteuerung aktivieren</translation>
    </message>
    <message>
        <source>Fit to View</source>
        <translation>An Ansicht anpassen</translation>
    </message>
    <message>
        <source>Live control</source>
        <translation>Live-Steuerung</translation>
    </message>
    <message>
        <source>Screen Frame</source>
        <translation>Bildschirmrahmen</translation>
    </message>
    <message>
        <source>Show hidden boxes</source>
        <translation>Versteckte Boxen anzeigen</translation>
    </message>
    <message>
        <source>Still waiting for the recognition server. '{}' ends this.</source>
        <translation>Es wird noch auf den Erkennungsserver gewartet. „{}“ beendet das.</translation>
    </message>
    <message>
        <source>Teach robot</source>
        <translation>Roboter anlernen</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Vergrößern</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Verkleinern</translation>
    </message>
</context>
<context>
    <name>ScreenViewScene</name>
    <message>
        <source>Create box</source>
        <translation>Box erstellen</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Hide</source>
        <translation>Ausblenden</translation>
    </message>
    <message>
        <source>Set as reference</source>
        <translation>Als Referenz festlegen</translation>
    </message>
    <message>
        <source>Unset as reference</source>
        <translation>Als Referenz aufheben</translation>
    </message>
</context>
<context>
    <name>ScrollAction</name>
    <message>
        <source>Scroll down</source>
        <translation>Nach unten scrollen</translation>
    </message>
    <message>
        <source>Scroll up</source>
        <translation>Nach oben scrollen</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Bis zu</translation>
    </message>
</context>
<context>
    <name>ScrollUntilAction</name>
    <message>
        <source>Until is seen</source>
        <translation>Bis sichtbar</translation>
    </message>
</context>
<context>
    <name>SendEmail</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
    <message>
        <source>Message cannot be empty</source>
        <translation>Die Nachricht darf nicht leer sein</translation>
    </message>
</context>
<context>
    <name>SendSlackMessage</name>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
</context>
<context>
    <name>SendTeamsMessage</name>
    <message>
        <source>Message</source>
        <translation>Nachricht</translation>
    </message>
</context>
<context>
    <name>SetEmailSeen</name>
    <message>
        <source>Account</source>
        <translation>Konto</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Die Variable mit der E-Mail-Nachricht darf nicht leer sein</translation>
    </message>
    <message>
        <source>Seen</source>
        <translation>Gelesen</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>Ja</translation>
    </message>
    <message>
        <source>No</source>
        <translation>Nein</translation>
    </message>
</context>
<context>
    <name>SettingsDialog</name>
    <message>
        <source>API Key</source>
        <translation>API-Schlüssel</translation>
    </message>
    <message>
        <source>API URL</source>
        <translation>API-URL</translation>
    </message>
    <message>
        <source>Always</source>
        <translation>Immer</translation>
    </message>
    <message>
        <source>Always show additional options</source>
        <translation>Erweiterte Optionen immer anzeigen</translation>
    </message>
    <message>
        <source>Ask</source>
        <translation>Fragen</translation>
    </message>
    <message>
        <source>Give the variable of a new loop its first item</source>
        <translation>Der Variable einer neuen Schleife das erste Element geben</translation>
    </message>
    <message>
        <source>Button text visibility</source>
        <translation>Sichtbarkeit des Schaltflächentexts</translation>
    </message>
    <message>
        <source>CRITICAL</source>
        <translation>CRITICAL</translation>
    </message>
    <message>
        <source>Category</source>
        <translation>Kategorie</translation>
    </message>
    <message>
        <source>Changes made in these category will require application restart</source>
        <translation>In dieser Kategorie vorgenommene Änderungen erfordern einen Neustart der Anwendung</translation>
    </message>
    <message>
        <source>Chromedriver Path</source>
        <translation>Chromedriver-Pfad</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>Client-ID</translation>
    </message>
    <message>
        <source>Credentials</source>
        <translation>Anmeldedaten</translation>
    </message>
    <message>
        <source>DEBUG</source>
        <translation>DEBUG</translation>
    </message>
    <message>
        <source>Default Animation Timeout</source>
        <translation>Standard-Zeitlimit für Animationen</translation>
    </message>
    <message>
        <source>Default Find Timeout</source>
        <translation>Standard-Zeitlimit für die Suche</translation>
    </message>
    <message>
        <source>Default Project Folder:</source>
        <translation>Standard-Projektordner:</translation>
    </message>
    <message>
        <source>Default date and time format</source>
        <translation>Standard-Datums- und Uhrzeitformat</translation>
    </message>
    <message>
        <source>Default date format</source>
        <translation>Standard-Datumsformat</translation>
    </message>
    <message>
        <source>Default decimal format</source>
        <translation>Standardformat für Dezimalzahlen</translation>
    </message>
    <message>
        <source>Default scenario locale</source>
        <translation>Standard-Sprachregion der Szenarien</translation>
    </message>
    <message>
        <source>Default wait after each action</source>
        <translation>Standard-Wartezeit nach jeder Aktion</translation>
    </message>
    <message>
        <source>ERROR</source>
        <translation>ERROR</translation>
    </message>
    <message>
        <source>Enable Cache</source>
        <translation>Cache aktivieren</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Allgemein</translation>
    </message>
    <message>
        <source>INFO</source>
        <translation>INFO</translation>
    </message>
    <message>
        <source>Language</source>
        <translation>Sprache</translation>
    </message>
    <message>
        <source>Logging Level</source>
        <translation>Protokollierungsstufe</translation>
    </message>
    <message>
        <source>Max cache</source>
        <translation>Max. Cache</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>Nie</translation>
    </message>
    <message>
        <source>Other</source>
        <translation>Sonstige</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Einstellungen</translation>
    </message>
    <message>
        <source>Tarvik</source>
        <translation>Tarvik</translation>
    </message>
    <message>
        <source>Test Credentials</source>
        <translation>Anmeldedaten testen</translation>
    </message>
    <message>
        <source>Theme</source>
        <translation>Design</translation>
    </message>
    <message>
        <source>Vision Server</source>
        <translation>Erkennungsserver</translation>
    </message>
    <message>
        <source>WARNING</source>
        <translation>WARNING</translation>
    </message>
</context>
<context>
    <name>SettingsWindow</name>
    <message>
        <source>Connection successful</source>
        <translation>Verbindung erfolgreich</translation>
    </message>
    <message>
        <source>Dark</source>
        <translation>Dunkel</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Allgemein</translation>
    </message>
    <message>
        <source>Icon and text</source>
        <translation>Symbol und Text</translation>
    </message>
    <message>
        <source>Icon only</source>
        <translation>Nur Symbol</translation>
    </message>
    <message>
        <source>Light</source>
        <translation>Hell</translation>
    </message>
    <message>
        <source>Please type in your credentials</source>
        <translation>Bitte geben Sie Ihre Anmeldedaten ein</translation>
    </message>
    <message>
        <source>System</source>
        <translation>System</translation>
    </message>
    <message>
        <source>Testing connection</source>
        <translation>Verbindung wird getestet</translation>
    </message>
    <message>
        <source>Text only</source>
        <translation>Nur Text</translation>
    </message>
</context>
<context>
    <name>SetWorkingAreaAction</name>
    <message>
        <source>Set Working Area</source>
        <translation>Arbeitsbereich festlegen</translation>
    </message>
    <message>
        <source>With Working Area</source>
        <translation>Mit Arbeitsbereich</translation>
    </message>
</context>
<context>
    <name>SleepAction</name>
    <message>
        <source>Sleep({} s)</source>
        <translation>Pause({} s)</translation>
    </message>
</context>
<context>
    <name>SQLDriverWidget</name>
    <message>
        <source>Database not showing up? Install ODBC Driver for the database you want to use.</source>
        <translation>Datenbank wird nicht angezeigt? Installieren Sie den ODBC-Treiber für die gewünschte Datenbank.</translation>
    </message>
    <message>
        <source>Invalid driver {}. Install it here, or choose another one.</source>
        <translation>Ungültiger Treiber {}. Installieren Sie ihn hier, oder wählen Sie einen anderen.</translation>
    </message>
</context>
<context>
    <name>TarvikReaderAction</name>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>PDF file path is required</source>
        <translation>Der Pfad der PDF-Datei fehlt</translation>
    </message>
    <message>
        <source>Variable name is required</source>
        <translation>Der Variablenname fehlt</translation>
    </message>
</context>
<context>
    <name>TarvikVerifyHandler</name>
    <message>
        <source>Connection failed: {0!s}</source>
        <translation>Verbindung fehlgeschlagen: {0!s}</translation>
    </message>
    <message>
        <source>Connection successful</source>
        <translation>Verbindung erfolgreich</translation>
    </message>
    <message>
        <source>Testing connection...</source>
        <translation>Verbindung wird getestet...</translation>
    </message>
    <message>
        <source>The connection timed out. A firewall may be blocking the access to the cloud API; {documentation} describes what to do.</source>
        <translation>Zeitüberschreitung der Verbindung. Möglicherweise blockiert eine Firewall den Zugriff auf die Cloud-API; {documentation} beschreibt, was zu tun ist.</translation>
    </message>
</context>
<context>
    <name>TransferFileType</name>
    <message>
        <source>To clipboard only</source>
        <translation>Nur in Zwischenablage</translation>
    </message>
    <message>
        <source>Via clipboard</source>
        <translation>Über Zwischenablage</translation>
    </message>
    <message>
        <source>Via shared folder</source>
        <translation>Über freigegebenen Ordner</translation>
    </message>
</context>
<context>
    <name>TypeText</name>
    <message>
        <source>To</source>
        <translation>In</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Text</translation>
    </message>
</context>
<context>
    <name>UnifiedLogDetailWindow</name>
    <message>
        <source>External log:</source>
        <translation>Externes Log:</translation>
    </message>
    <message>
        <source>Log:</source>
        <translation>Log:</translation>
    </message>
    <message>
        <source>Unknown</source>
        <translation>Unbekannt</translation>
    </message>
</context>
<context>
    <name>VariableAssignWidget</name>
    <message>
        <source>A variable with this name already exists.</source>
        <translation>Eine Variable mit diesem Namen existiert bereits.</translation>
    </message>
    <message>
        <source>Confirm</source>
        <translation>Bestätigen</translation>
    </message>
    <message>
        <source>Invalid variable name. Use letters, digits, and underscores; must not start with a digit or be a Python keyword.</source>
        <translation>Ungültiger Variablenname. Verwenden Sie Buchstaben, Ziffern und Unterstriche; darf nicht mit einer Ziffer beginnen oder ein Python-Schlüsselwort sein.</translation>
    </message>
    <message>
        <source>Variable Name</source>
        <translation>Variablenname</translation>
    </message>
</context>
<context>
    <name>VariableDropDown</name>
    <message>
        <source>This is a text. Make it a number with int() or float().</source>
        <translation>Das ist ein Text. Machen Sie mit int() oder float() eine Zahl daraus.</translation>
    </message>
    <message>
        <source>{} has no value yet. Run the blocks before this one, or correct the name.</source>
        <translation>{} hat noch keinen Wert. Führen Sie die Blöcke davor aus oder berichtigen Sie den Namen.</translation>
    </message>
    <message>
        <source>Note: {text}</source>
        <translation>Hinweis: {text}</translation>
    </message>
    <message>
        <source>Result ({type}): {value!r}</source>
        <translation>Ergebnis ({type}): {value!r}</translation>
    </message>
    <message>
        <source>Result ({type}): {value!r}
{error}</source>
        <translation>Ergebnis ({type}): {value!r}
{error}</translation>
    </message>
    <message>
        <source>Use AI to generate expression</source>
        <translation>KI zum Generieren des Ausdrucks verwenden</translation>
    </message>
    <message>
        <source>This is calculated. For the text, type it in quotes: {text}</source>
        <translation>Das wird berechnet. Für den Text setzen Sie ihn in Anführungszeichen: {text}</translation>
    </message>
    <message>
        <source>Numbers are calculated with a point: {text}</source>
        <translation>Gerechnet wird mit Punkt statt Komma: {text}</translation>
    </message>
    <message>
        <source>This is a text, so it is always true. Compare something: $status == open</source>
        <translation>Das ist ein Text und damit immer wahr. Vergleichen Sie etwas: $status == offen</translation>
    </message>
    <message>
        <source>This is a text, so it is always true. Did you mean {text}?</source>
        <translation>Das ist ein Text und damit immer wahr. Meinten Sie {text}?</translation>
    </message>
    <message>
        <source>This is only a text. Type a variable, as in {text}</source>
        <translation>Das ist nur ein Text. Geben Sie eine Variable an, wie in {text}</translation>
    </message>
</context>
<context>
    <name>VariableNoticeWidget</name>
    <message>
        <source>A variable with this name already exists.</source>
        <translation>Eine Variable mit diesem Namen existiert bereits.</translation>
    </message>
</context>
<context>
    <name>VariablePreviewDialog</name>
    <message>
        <source>Close</source>
        <translation>Schließen</translation>
    </message>
    <message>
        <source>Copied!</source>
        <translation>Kopiert!</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopieren</translation>
    </message>
</context>
<context>
    <name>VariableTreeView</name>
    <message>
        <source>Copy Path</source>
        <translation>Pfad kopieren</translation>
    </message>
    <message>
        <source>Copy Value</source>
        <translation>Wert kopieren</translation>
    </message>
    <message>
        <source>Copy Variable</source>
        <translation>Variable kopieren</translation>
    </message>
    <message>
        <source>Could not paste the following variables (unsupported types):
{names}</source>
        <translation>Folgende Variablen konnten nicht eingefügt werden (nicht unterstützte Typen):
{names}</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Loop Over</source>
        <translation>Schleife über</translation>
    </message>
    <message>
        <source>Paste Variable</source>
        <translation>Variable einfügen</translation>
    </message>
    <message>
        <source>Show Value</source>
        <translation>Wert anzeigen</translation>
    </message>
</context>
<context>
    <name>VariableWidget</name>
    <message>
        <source>Copy All</source>
        <translation>Alle kopieren</translation>
    </message>
    <message>
        <source>Copy All Variables</source>
        <translation>Alle Variablen kopieren</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Prompt</translation>
    </message>
    <message>
        <source>Reset Variables To Default</source>
        <translation>Variablen auf Standard zurücksetzen</translation>
    </message>
    <message>
        <source>Reset to default</source>
        <translation>Auf Standard zurücksetzen</translation>
    </message>
    <message>
        <source>Show Prompt</source>
        <translation>Prompt anzeigen</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Variablen</translation>
    </message>
</context>
<context>
    <name>variant_name</name>
    <message>
        <source> -- None --</source>
        <translation> -- Keine --</translation>
    </message>
    <message>
        <source> -- Select --</source>
        <translation> -- Auswählen --</translation>
    </message>
    <message>
        <source>Above</source>
        <translation>Über</translation>
    </message>
    <message>
        <source>Area</source>
        <translation>Bereich</translation>
    </message>
    <message>
        <source>Below</source>
        <translation>Unter</translation>
    </message>
    <message>
        <source>Boolean</source>
        <translation>Ja oder nein</translation>
    </message>
    <message>
        <source>Button</source>
        <translation>Schaltfläche</translation>
    </message>
    <message>
        <source>CheckBox</source>
        <translation>Kontrollkästchen</translation>
    </message>
    <message>
        <source>Clipboard</source>
        <translation>Zwischenablage</translation>
    </message>
    <message>
        <source>CustomBox</source>
        <translation>Eigene Box</translation>
    </message>
    <message>
        <source>Decimal number</source>
        <translation>Dezimalzahl</translation>
    </message>
    <message>
        <source>Email Account (SMTP)</source>
        <translation>E-Mail-Konto (SMTP)</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Datei</translation>
    </message>
    <message>
        <source>Icon</source>
        <translation>Symbol</translation>
    </message>
    <message>
        <source>Image</source>
        <translation>Bild</translation>
    </message>
    <message>
        <source>Input</source>
        <translation>Eingabe</translation>
    </message>
    <message>
        <source>Integer</source>
        <translation>Ganze Zahl</translation>
    </message>
    <message>
        <source>OnTheLeft</source>
        <translation>Links von</translation>
    </message>
    <message>
        <source>OnTheRight</source>
        <translation>Rechts von</translation>
    </message>
    <message>
        <source>RadioButton</source>
        <translation>Optionsfeld</translation>
    </message>
    <message>
        <source>RegexText</source>
        <translation>Text nach Muster</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Bildschirm</translation>
    </message>
    <message>
        <source>String</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Tarvik Cloud</source>
        <translation>Tarvik Cloud</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>TextArea</source>
        <translation>Textbereich</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Variable</translation>
    </message>
    <message>
        <source>[IMAP] Basic Auth</source>
        <translation>[IMAP] Basisauthentifizierung</translation>
    </message>
    <message>
        <source>[IMAP] Exchange</source>
        <translation>[IMAP] Exchange</translation>
    </message>
    <message>
        <source>[IMAP] Outlook OAuth2</source>
        <translation>[IMAP] Outlook OAuth2</translation>
    </message>
    <message>
        <source>[SMTP] Basic Auth</source>
        <translation>[SMTP] Basisauthentifizierung</translation>
    </message>
    <message>
        <source>[SMTP] Exchange</source>
        <translation>[SMTP] Exchange</translation>
    </message>
    <message>
        <source>[SMTP] Outlook OAuth2</source>
        <translation>[SMTP] Outlook OAuth2</translation>
    </message>
</context>
<context>
    <name>VarTypeWidget</name>
    <message>
        <source>boolean</source>
        <translation>Boolescher Wert</translation>
    </message>
    <message>
        <source>decimal number</source>
        <translation>Dezimalzahl</translation>
    </message>
    <message>
        <source>Decimal number.</source>
        <translation>Eine Dezimalzahl.</translation>
    </message>
    <message>
        <source>Dictionary with text keys and any values.</source>
        <translation>Ein Wörterbuch mit Texten als Schlüsseln und beliebigen Werten.</translation>
    </message>
    <message>
        <source>Example: {}</source>
        <translation>Beispiel: {}</translation>
    </message>
    <message>
        <source>File or folder path.</source>
        <translation>Der Pfad einer Datei oder eines Ordners.</translation>
    </message>
    <message>
        <source>key-value</source>
        <translation>Schlüssel-Wert</translation>
    </message>
    <message>
        <source>Key-value pairs.</source>
        <translation>Paare aus Schlüssel und Wert.</translation>
    </message>
    <message>
        <source>key-value[text, any]</source>
        <translation>Schlüssel-Wert[Text, beliebig]</translation>
    </message>
    <message>
        <source>List of decimal numbers.</source>
        <translation>Eine Liste von Dezimalzahlen.</translation>
    </message>
    <message>
        <source>List of key-value pairs.</source>
        <translation>Eine Liste von Paaren aus Schlüssel und Wert.</translation>
    </message>
    <message>
        <source>List of text values.</source>
        <translation>Eine Liste von Texten.</translation>
    </message>
    <message>
        <source>List of True/False values.</source>
        <translation>Eine Liste von Wahrheitswerten.</translation>
    </message>
    <message>
        <source>List of whole numbers.</source>
        <translation>Eine Liste ganzer Zahlen.</translation>
    </message>
    <message>
        <source>list[boolean]</source>
        <translation>Liste[Boolescher Wert]</translation>
    </message>
    <message>
        <source>list[decimal number]</source>
        <translation>Liste[Dezimalzahl]</translation>
    </message>
    <message>
        <source>list[key-value]</source>
        <translation>Liste[Schlüssel-Wert]</translation>
    </message>
    <message>
        <source>list[text]</source>
        <translation>Liste[Text]</translation>
    </message>
    <message>
        <source>list[whole number]</source>
        <translation>Liste[Ganze Zahl]</translation>
    </message>
    <message>
        <source>path</source>
        <translation>Pfad</translation>
    </message>
    <message>
        <source>text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Text value.</source>
        <translation>Ein Text.</translation>
    </message>
    <message>
        <source>True or False value.</source>
        <translation>Wahr oder falsch.</translation>
    </message>
    <message>
        <source>whole number</source>
        <translation>Ganze Zahl</translation>
    </message>
    <message>
        <source>Whole number.</source>
        <translation>Eine ganze Zahl.</translation>
    </message>
</context>
<context>
    <name>vault_entry_forms</name>
    <message>
        <source>Auth method:</source>
        <translation>Authentifizierungsmethode:</translation>
    </message>
    <message>
        <source>Authority URL</source>
        <translation>Authority-URL</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Automatisch</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>Client-ID</translation>
    </message>
    <message>
        <source>Client secret</source>
        <translation>Client-Secret</translation>
    </message>
    <message>
        <source>Connection successful.</source>
        <translation>Verbindung erfolgreich.</translation>
    </message>
    <message>
        <source>Disable SSL verification</source>
        <translation>SSL-Verifizierung deaktivieren</translation>
    </message>
    <message>
        <source>Email address</source>
        <translation>E-Mail-Adresse</translation>
    </message>
    <message>
        <source>IMAP — for receiving emails (reading the inbox).</source>
        <translation>IMAP — zum Empfangen von E-Mails (Lesen des Posteingangs).</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Passwort</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Receiving (IMAP)</source>
        <translation>Empfangen (IMAP)</translation>
    </message>
    <message>
        <source>SMTP — for sending emails (outgoing mail).</source>
        <translation>SMTP — zum Senden von E-Mails (ausgehende Post).</translation>
    </message>
    <message>
        <source>Send-as email</source>
        <translation>Absenderadresse (send-as)</translation>
    </message>
    <message>
        <source>Sender name</source>
        <translation>Absendername</translation>
    </message>
    <message>
        <source>Sending (SMTP)</source>
        <translation>Senden (SMTP)</translation>
    </message>
    <message>
        <source>Server</source>
        <translation>Server</translation>
    </message>
    <message>
        <source>StartTLS</source>
        <translation>StartTLS</translation>
    </message>
    <message>
        <source>Test IMAP</source>
        <translation>IMAP testen</translation>
    </message>
    <message>
        <source>Test SMTP</source>
        <translation>SMTP testen</translation>
    </message>
    <message>
        <source>Testing…</source>
        <translation>Wird getestet…</translation>
    </message>
    <message>
        <source>Treat "Server" as service endpoint</source>
        <translation>"Server" als Dienstendpunkt behandeln</translation>
    </message>
    <message>
        <source>Use the same credentials for receiving (IMAP) and sending (SMTP)</source>
        <translation>Dieselben Anmeldedaten für Empfang (IMAP) und Versand (SMTP) verwenden</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Benutzername</translation>
    </message>
</context>
<context>
    <name>VaultDialog</name>
    <message>
        <source> Add</source>
        <translation> Hinzufügen</translation>
    </message>
    <message>
        <source> Close</source>
        <translation> Schließen</translation>
    </message>
    <message>
        <source>A key can't contain a comma.</source>
        <translation>Ein Schlüssel darf kein Komma enthalten.</translation>
    </message>
    <message>
        <source>Actions</source>
        <translation>Aktionen</translation>
    </message>
    <message>
        <source>Add Secret</source>
        <translation>Geheimnis hinzufügen</translation>
    </message>
    <message>
        <source>Are you sure you want to delete the secret '{key}'?</source>
        <translation>Möchten Sie das Geheimnis '{key}' wirklich löschen?</translation>
    </message>
    <message>
        <source>Both Key and value are required.</source>
        <translation>Sowohl Schlüssel als auch Wert sind erforderlich.</translation>
    </message>
    <message>
        <source>Confirm Delete</source>
        <translation>Löschen bestätigen</translation>
    </message>
    <message>
        <source>Confirm Overwrite</source>
        <translation>Überschreiben bestätigen</translation>
    </message>
    <message>
        <source>Copy key</source>
        <translation>Schlüssel kopieren</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Löschen</translation>
    </message>
    <message>
        <source>Delete secret</source>
        <translation>Geheimnis löschen</translation>
    </message>
    <message>
        <source>Edit</source>
        <translation>Bearbeiten</translation>
    </message>
    <message>
        <source>Edit Secret</source>
        <translation>Geheimnis bearbeiten</translation>
    </message>
    <message>
        <source>Edit secret value</source>
        <translation>Geheimniswert bearbeiten</translation>
    </message>
    <message>
        <source>Email Account</source>
        <translation>E-Mail-Konto</translation>
    </message>
    <message>
        <source>Export Vault</source>
        <translation>Tresor exportieren</translation>
    </message>
    <message>
        <source>Export keys and their values to a .vault file — keep this file secret</source>
        <translation>Schlüssel und ihre Werte in eine .vault-Datei exportieren — halten Sie diese Datei geheim</translation>
    </message>
    <message>
        <source>Hide secret value</source>
        <translation>Geheimniswert ausblenden</translation>
    </message>
    <message>
        <source>Import Vault</source>
        <translation>Tresor importieren</translation>
    </message>
    <message>
        <source>Import keys and values from a .vault file</source>
        <translation>Schlüssel und Werte aus einer .vault-Datei importieren</translation>
    </message>
    <message>
        <source>Invalid Input</source>
        <translation>Ungültige Eingabe</translation>
    </message>
    <message>
        <source>Key:</source>
        <translation>Schlüssel:</translation>
    </message>
    <message>
        <source>Passphrase of the file:</source>
        <translation>Passphrase der Datei:</translation>
    </message>
    <message>
        <source>Passphrase that opens the file:</source>
        <translation>Passphrase, die die Datei öffnet:</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Passwort</translation>
    </message>
    <message>
        <source>Password:</source>
        <translation>Passwort:</translation>
    </message>
    <message>
        <source>Restricted Key</source>
        <translation>Eingeschränkter Schlüssel</translation>
    </message>
    <message>
        <source>Secret '{key}' already exists. Do you want to overwrite it?</source>
        <translation>Geheimnis '{key}' existiert bereits. Möchten Sie es überschreiben?</translation>
    </message>
    <message>
        <source>Secret Key</source>
        <translation>Geheimer Schlüssel</translation>
    </message>
    <message>
        <source>Secrets are stored securely in the OS keyring on this device and are never saved to the project file. Each project has its own isolated vault — keys and values are scoped to this project.</source>
        <translation>Geheimnisse werden sicher im Schlüsselbund des Betriebssystems auf diesem Gerät gespeichert und niemals in der Projektdatei abgelegt. Jedes Projekt hat seinen eigenen isolierten Tresor — Schlüssel und Werte sind auf dieses Projekt beschränkt.</translation>
    </message>
    <message>
        <source>Secure Vault</source>
        <translation>Sicherer Tresor</translation>
    </message>
    <message>
        <source>Security Warning</source>
        <translation>Sicherheitswarnung</translation>
    </message>
    <message>
        <source>Show secret value</source>
        <translation>Geheimniswert anzeigen</translation>
    </message>
    <message>
        <source>The exported file will contain all secret values, protected by a passphrase. Whoever knows the passphrase can read them.

Do not share this file publicly or commit it to version control.</source>
        <translation>Die exportierte Datei enthält alle geheimen Werte, geschützt durch eine Passphrase. Wer die Passphrase kennt, kann sie lesen.

Geben Sie diese Datei nicht öffentlich weiter und übertragen Sie sie nicht in die Versionsverwaltung.</translation>
    </message>
    <message>
        <source>The file '{}' already exists. Do you want to overwrite it?</source>
        <translation>Die Datei '{}' existiert bereits. Möchten Sie sie überschreiben?</translation>
    </message>
    <message>
        <source>The same passphrase again:</source>
        <translation>Dieselbe Passphrase noch einmal:</translation>
    </message>
    <message>
        <source>The two passphrases were different. Passphrase that opens the file:</source>
        <translation>Die beiden Passphrasen waren verschieden. Passphrase, die die Datei öffnet:</translation>
    </message>
    <message>
        <source>This key name is reserved.</source>
        <translation>Dieser Schlüsselname ist reserviert.</translation>
    </message>
    <message>
        <source>Type in a passphrase. It opens the file:</source>
        <translation>Geben Sie eine Passphrase ein. Sie öffnet die Datei:</translation>
    </message>
    <message>
        <source>Type:</source>
        <translation>Typ:</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Wert</translation>
    </message>
</context>
<context>
    <name>WaitTimeCombo</name>
    <message>
        <source>Default</source>
        <translation>Standard</translation>
    </message>
</context>
<context>
    <name>WaitTimeWidget</name>
    <message>
        <source>Default</source>
        <translation>Standard</translation>
    </message>
    <message>
        <source>Disabled</source>
        <translation>Deaktiviert</translation>
    </message>
    <message>
        <source>Milliseconds</source>
        <translation>Millisekunden</translation>
    </message>
    <message>
        <source>Seconds</source>
        <translation>Sekunden</translation>
    </message>
</context>
<context>
    <name>WeeklyScheduleWidget</name>
    <message>
        <source>Every {} at {:02d}:{:02d}.</source>
        <translation>Jeden {} um {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formular</translation>
    </message>
    <message>
        <source>Friday</source>
        <translation>Freitag</translation>
    </message>
    <message>
        <source>Invalid configuration. At least one day must be selected.</source>
        <translation>Ungültige Konfiguration. Es muss mindestens ein Tag ausgewählt werden.</translation>
    </message>
    <message>
        <source>Monday</source>
        <translation>Montag</translation>
    </message>
    <message>
        <source>Run on Days</source>
        <translation>An Tagen ausführen</translation>
    </message>
    <message>
        <source>Saturday</source>
        <translation>Samstag</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Startzeit:</translation>
    </message>
    <message>
        <source>Sunday</source>
        <translation>Sonntag</translation>
    </message>
    <message>
        <source>Thursday</source>
        <translation>Donnerstag</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Zeit für die Ausführung der Aufgabe.</translation>
    </message>
    <message>
        <source>Tuesday</source>
        <translation>Dienstag</translation>
    </message>
    <message>
        <source>Wednesday</source>
        <translation>Mittwoch</translation>
    </message>
</context>
<context>
    <name>AIAssistant</name>
    <message>
        <source>{}: what the AI wrote for "{}" doesn't fit there and was left out.</source>
        <translation>{}: Was die KI für „{}“ geschrieben hat, passt dort nicht und wurde weggelassen.</translation>
    </message>
    <message>
        <source>{}: the AI doesn't know the hidden text in "{}". Please enter it.</source>
        <translation>{}: Die KI kennt den verborgenen Text in „{}“ nicht. Bitte geben Sie ihn ein.</translation>
    </message>
</context>
<context>
    <name>ProjectManager</name>
    <message>
        <source>'{}' can't be opened: it is no scenario, or a part of it is lost.</source>
        <translation>'{}' lässt sich nicht öffnen: Die Datei ist kein Szenario, oder ein Teil von ihr fehlt.</translation>
    </message>
</context>
<context>
    <name>CsvCommandResult</name>
    <message>
        <source>List of rows</source>
        <translation>Liste der Zeilen</translation>
    </message>
    <message>
        <source>Table of pandas, for Python code</source>
        <translation>Tabelle von pandas, für Python-Code</translation>
    </message>
</context>
<context>
    <name>ScrollDirection</name>
    <message>
        <source>Up</source>
        <translation>Nach oben</translation>
    </message>
    <message>
        <source>Down</source>
        <translation>Nach unten</translation>
    </message>
</context>
<context>
    <name>ScrollOption</name>
    <message>
        <source>Mouse wheel up</source>
        <translation>Mausrad nach oben</translation>
    </message>
    <message>
        <source>Mouse wheel down</source>
        <translation>Mausrad nach unten</translation>
    </message>
    <message>
        <source>Page up</source>
        <translation>Seite nach oben</translation>
    </message>
    <message>
        <source>Page down</source>
        <translation>Seite nach unten</translation>
    </message>
</context>
<context>
    <name>NotificationType</name>
    <message>
        <source>Inactive</source>
        <translation>Inaktiv</translation>
    </message>
    <message>
        <source>Info</source>
        <translation>Info</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Erfolg</translation>
    </message>
    <message>
        <source>Warning</source>
        <translation>Warnung</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Fehler</translation>
    </message>
</context>
<context>
    <name>field_help</name>
    <message>
        <source>Archive</source>
        <translation>Archiv</translation>
    </message>
    <message>
        <source>Body of the email</source>
        <translation>Text der E-Mail</translation>
    </message>
    <message>
        <source>Example (regex): .*ODR.*; .*OD_24_.*</source>
        <translation>Beispiel (reguläre Ausdrücke): .*ODR.*; .*OD_24_.*</translation>
    </message>
    <message>
        <source>Example: 'Invoice-id: ' + variable_name or 'My message with text'</source>
        <translation>Beispiel: 'Rechnung: ' + variablenname oder 'Meine Nachricht'</translation>
    </message>
    <message>
        <source>Example: /my/local/folder</source>
        <translation>Beispiel: /mein/lokaler/ordner</translation>
    </message>
    <message>
        <source>Example: /my/remote/folder</source>
        <translation>Beispiel: /mein/entfernter/ordner</translation>
    </message>
    <message>
        <source>Example: /path/to/file.csv</source>
        <translation>Beispiel: /pfad/zur/datei.csv</translation>
    </message>
    <message>
        <source>Example: /path/to/file.pdf</source>
        <translation>Beispiel: /pfad/zur/datei.pdf</translation>
    </message>
    <message>
        <source>Example: /path/to/image.png</source>
        <translation>Beispiel: /pfad/zum/bild.png</translation>
    </message>
    <message>
        <source>Example: /path/to/local/file.txt</source>
        <translation>Beispiel: /pfad/zur/lokalen/datei.txt</translation>
    </message>
    <message>
        <source>Example: /path/to/remote/file.txt</source>
        <translation>Beispiel: /pfad/zur/entfernten/datei.txt</translation>
    </message>
    <message>
        <source>Example: ITEM1234; FANCY_ITEM; 732169</source>
        <translation>Beispiel: ITEM1234; FANCY_ITEM; 732169</translation>
    </message>
    <message>
        <source>Example: SELECT * FROM table</source>
        <translation>Beispiel: SELECT * FROM tabelle</translation>
    </message>
    <message>
        <source>Example: SQLDB1</source>
        <translation>Beispiel: SQLDB1</translation>
    </message>
    <message>
        <source>Example: ann@example.com; bob@example.com</source>
        <translation>Beispiel: ann@example.com; bob@example.com</translation>
    </message>
    <message>
        <source>Example: ann@example.com; bob@example.com; ...</source>
        <translation>Beispiel: ann@example.com; bob@example.com; ...</translation>
    </message>
    <message>
        <source>Example: db.example.com</source>
        <translation>Beispiel: db.example.com</translation>
    </message>
    <message>
        <source>Example: notepad.exe test.txt</source>
        <translation>Beispiel: notepad.exe test.txt</translation>
    </message>
    <message>
        <source>Example: param1=a; param2=b, ...</source>
        <translation>Beispiel: param1=a; param2=b, ...</translation>
    </message>
    <message>
        <source>Extract person's age, name and address from the document.</source>
        <translation>Lies Alter, Namen und Adresse der Person aus dem Dokument.</translation>
    </message>
    <message>
        <source>For shared folder method, shared folder must be enabled in robot settings in order to work.</source>
        <translation>Der Weg über den freigegebenen Ordner braucht einen solchen Ordner in den Einstellungen des Roboters.</translation>
    </message>
    <message>
        <source>INBOX</source>
        <translation>INBOX</translation>
    </message>
    <message>
        <source>Keeps the report in the folder of the logs too, as a page and as plain text.</source>
        <translation>Bewahrt den Bericht auch im Ordner der Logs auf, als Seite und als reinen Text.</translation>
    </message>
    <message>
        <source>Messages with the same ID stand in one section of the report; without one, in the first. Nobody sees the ID, so two sections may have the same title. An expression, such as one with the ID of an e-mail, makes a section for each pass of a loop.</source>
        <translation>Nachrichten mit derselben ID stehen in einem Abschnitt des Berichts, solche ohne ID im ersten. Niemand sieht die ID; zwei Abschnitte dürfen also denselben Titel haben. Ein Ausdruck, etwa mit der ID einer E-Mail, macht für jeden Durchlauf einer Schleife einen Abschnitt.</translation>
    </message>
    <message>
        <source>Optional note prepended to the forwarded email</source>
        <translation>Text, der über der weitergeleiteten E-Mail steht (freiwillig)</translation>
    </message>
    <message>
        <source>Sends image's context to the AI model for better results.</source>
        <translation>Sendet den Zusammenhang des Bildes mit, damit die KI besser antwortet.</translation>
    </message>
    <message>
        <source>Stands in place of the type's name.</source>
        <translation>Steht anstelle des Namens der Art.</translation>
    </message>
    <message>
        <source>The report shows Markdown: **bold**, *italic*, [links](https://example.com).</source>
        <translation>Der Bericht zeigt Markdown: **fett**, *kursiv*, [Links](https://example.com).</translation>
    </message>
    <message>
        <source>The title of the section. The first message with the ID decides it; without a title it is the ID.</source>
        <translation>Der Titel des Abschnitts. Die erste Nachricht mit der ID bestimmt ihn; ohne Titel ist es die ID.</translation>
    </message>
    <message>
        <source>email_client</source>
        <translation>email_client</translation>
    </message>
    <message>
        <source>emails</source>
        <translation>emails</translation>
    </message>
    <message>
        <source>emails_data</source>
        <translation>emails_data</translation>
    </message>
    <message>
        <source>variable holding an EmailMessage</source>
        <translation>Variable mit der E-Mail, etwa aus einer Schleife</translation>
    </message>
    <message>
        <source>Example: 01234567-89ab-cdef-0123-456789abcdef</source>
        <translation>Beispiel: 01234567-89ab-cdef-0123-456789abcdef</translation>
    </message>
    <message>
        <source>Example: COMPANY\ann</source>
        <translation>Beispiel: FIRMA\ann</translation>
    </message>
    <message>
        <source>Example: CONSTANTS[key]</source>
        <translation>Beispiel: CONSTANTS[key]</translation>
    </message>
    <message>
        <source>Example: ann@example.com</source>
        <translation>Beispiel: ann@example.com</translation>
    </message>
    <message>
        <source>Example: exchange.example.com</source>
        <translation>Beispiel: exchange.example.com</translation>
    </message>
    <message>
        <source>Example: https://login.microsoftonline.com/common</source>
        <translation>Beispiel: https://login.microsoftonline.com/common</translation>
    </message>
    <message>
        <source>Example: imap.example.com</source>
        <translation>Beispiel: imap.example.com</translation>
    </message>
    <message>
        <source>Example: smtp.example.com</source>
        <translation>Beispiel: smtp.example.com</translation>
    </message>
    <message>
        <source>Use this if you want to send email from a shared mailbox.</source>
        <translation>Für E-Mails aus einem gemeinsamen Postfach.</translation>
    </message>
    <message>
        <source>An e-mail account of the vault, through which the report is sent.</source>
        <translation>Ein E-Mail-Konto aus dem Tresor, über das der Bericht gesendet wird.</translation>
    </message>
    <message>
        <source>The report is in this language, however it is sent.</source>
        <translation>Der Bericht ist in dieser Sprache, wie auch immer er gesendet wird.</translation>
    </message>
</context>
</TS>
