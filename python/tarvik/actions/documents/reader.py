from pathlib import Path

from tarvik.actions.base import DirectRobotAction


class ProcessInvoice(DirectRobotAction):
    """Has the cloud read an invoice: ProcessInvoice("invoice.pdf")(robot=robot).invoice_data

    The formats are patterns of the order numbers that the customer and the vendor use.
    """

    def __init__(self, filepath, customer_order_number_format="", vendor_order_number_format=""):
        super().__init__("actions")
        self.filepath = Path(filepath)
        self.customer_order_number_format = customer_order_number_format
        self.vendor_order_number_format = vendor_order_number_format

    def execute(self, service_factory):
        return service_factory.cloud_client.post_reader_invoice_v2(
            self.filepath, self.customer_order_number_format, self.vendor_order_number_format)
